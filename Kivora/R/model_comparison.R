#' Show models side by side
#'
#' Gives a column for each model, with its coefficients, their standard errors and stars, and how well it fits.
#' @param ... the models
#' @examples
#' small <- lm(mpg ~ wt, mtcars)
#' large <- lm(mpg ~ wt + hp, mtcars)
#' KivoCompareModels(small, large)
KivoCompareModels <- function(...) {
  models <- setNames(list(...), vapply(as.list(substitute(list(...)))[-1], deparse1, ""))
  blocks <- lapply(list(coefficient_texts, fit_texts), function(describe) {
    columns <- lapply(models, describe)
    rows <- unique(unlist(lapply(columns, names)))
    if (is.null(rows)) return()
    texts <- vapply(columns, function(column) unname(column[rows]), character(length(rows)))
    matrix(replace(texts, is.na(texts), ""), length(rows), dimnames = list(rows, names(models)))
  })
  table <- do.call(rbind, blocks)
  if (length(setdiff(table[rownames(table) == "Observations", ], "")) > 1) {
    message("The models have used different rows, so AIC, BIC and log-likelihood do not tell which fits better.")
  }
  table
}

coefficient_texts <- function(model) {
  if (inherits(model, "multinom")) {
    variances <- diag(stats::vcov(model))
    table <- cbind(Estimate = c(t(stats::coef(model))), `Std. Error` = sqrt(variances))
    rownames(table) <- names(variances)
  } else {
    summary <- summary(model)
    table <- if (inherits(model, "survreg")) summary$table else stats::coef(summary)
  }
  # Some models, such as local regression, have no coefficients.
  if (!length(table)) return(character())
  error <- table[, grep("^std|^se\\(", colnames(table), ignore.case = TRUE)[1]]
  p_column <- grep("^p", colnames(table), ignore.case = TRUE)
  p <- if (length(p_column)) table[, p_column[1]] else 2 * stats::pnorm(-abs(table[, 1] / error))
  texts <- paste0(shown_texts(table[, 1]), significance_stars(p), " (", shown_texts(error), ")")
  setNames(texts, rownames(table))
}

fit_texts <- function(model) {
  summary <- if (class(model)[1] == "lm") summary(model)
  figure <- function(statistic) tryCatch(as.numeric(statistic(model)), error = function(error) NULL)
  values <- unlist(list(
    `R-squared` = summary$r.squared, `Adjusted R-squared` = summary$adj.r.squared, AIC = figure(stats::AIC),
    BIC = figure(KivoBIC), `Log-likelihood` = figure(stats::logLik), Observations = figure(rows_used),
    Events = if (inherits(model, "coxph")) model$nevent
  ))
  setNames(vapply(values, shown_texts, ""), names(values))
}

# Of a Cox model, R counts the events instead, of an ordinal one the sum of the weights, and of local regression nothing.
rows_used <- function(model) {
  if (inherits(model, c("coxph", "loess"))) model$n
  else if (inherits(model, c("multinom", "polr"))) nrow(model$fitted.values)
  else stats::nobs(model)
}
