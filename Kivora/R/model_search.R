# How the search for coefficients begins and ends. polr() and multinom() look for the best ones step by step. Where
# variables are large or far from 0, as incomes and years are, they stop too early and give wrong standard errors, without
# a word.

# Fits such a model again to standardised variables, and turns what it finds back into coefficients of the variables
# themselves. The new fit stays with the model, which has its standard errors and intervals from there.
refit_standardised <- function(model, slopes, turn_back, fit_to) {
  frame <- stats::model.frame(model)
  if (!length(slopes) || !is.null(stats::model.offset(frame))) return(model)
  columns <- stats::model.matrix(stats::terms(model), frame, model$contrasts)[, slopes, drop = FALSE]
  spread <- apply(columns, 2, stats::sd)
  # Levels that never meet make a column of zeros.
  spread[spread == 0] <- 1
  columns <- scale(columns, scale = spread)
  if (qr(columns)$rank < ncol(columns)) {
    warning("Some terms say the same as others together, so their coefficients mean nothing. Leave one out.",
      call. = FALSE)
  }
  fit <- fit_to(stats::model.response(frame), columns, stats::model.weights(frame))
  same <- intersect(c("value", "deviance", "AIC", "fitted.values", "residuals", "convergence"), names(model))
  model[same] <- fit[same]
  model <- turn_back(model, fit, attr(columns, "scaled:center"), spread)
  model$refined$endless <- endless_terms(model)
  class(model) <- c("KivoRefined", class(model))
  model
}

keep_fit <- function(model, fit, back, spread) {
  variances <- back %*% stats::vcov(fit) %*% t(back)
  model$refined <- list(fit = fit, spread = spread, variances = `dimnames<-`(variances, dimnames(model$Hessian)))
  model
}

# Smaller and larger models are refined as well, so that they compare.
update.KivoRefined <- function(object, ..., evaluate = TRUE) {
  class(object) <- class(object)[-1]
  call <- call("KivoRefine", stats::update(object, ..., evaluate = FALSE))
  if (evaluate) eval(call, parent.frame()) else call
}

# Cox models are not fitted again, and have their own.
vcov.KivoRefined <- function(object, ...) object$refined$variances %||% NextMethod()

# What endless coefficients have for a standard error would pass for proof, or for chance.
summary.KivoRefined <- function(object, ...) {
  summary <- NextMethod()
  endless <- rownames(vcov(object)) %in% endless_terms(object)
  if (inherits(object, "polr")) summary$coefficients[endless, -1] <- NA
  else if (inherits(object, "coxph")) {
    # In front stand the coefficients and the hazard ratios.
    summary$coefficients[endless, -(1:2)] <- NA
    summary$conf.int[endless, 3:4] <- NA
  }
  else summary$standard.errors[matrix(endless, ncol = length(object$vcoefnames), byrow = TRUE)] <- NA
  summary
}

# Wald's tests of whole terms go by these standard errors, too; those by likelihood ratios don't.
Anova.KivoRefined <- function(mod, ...) {
  table <- NextMethod()
  endless <- names(mod$coefficients) %in% endless_terms(mod)
  unknown <- vapply(mod$assign[rownames(table)], function(columns) any(endless[columns]), NA)
  if ("Chisq" %in% names(table)) table[unknown, c("Chisq", "Pr(>Chisq)")] <- NA
  table
}

# Ordinal models have intervals from how much worse they fit with other coefficients; R searches for these the same way.
confint.KivoRefined <- function(object, parm, level = 0.95, ...) {
  if (!inherits(object, "polr")) return(without_endless(NextMethod(), object))
  fit <- object$refined$fit
  # The search fails where it has no end.
  intervals <- tryCatch(
    suppressWarnings(stats::confint(fit, level = level)),
    error = function(error) stats::confint.default(fit, level = level)
  )
  share <- (1 - level) / 2
  names <- list(names(object$coefficients), paste(format(100 * c(share, 1 - share), trim = TRUE), "%"))
  without_endless(matrix(intervals, ncol = 2, dimnames = names) / object$refined$spread, object)
}
