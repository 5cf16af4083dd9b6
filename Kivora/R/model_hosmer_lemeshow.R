#' Do predicted chances come true?
#'
#' The test of Hosmer and Lemeshow compares in groups of rows how often the outcome came true with the chances that a
#' logistic model gives. A small p-value speaks against the model.
#' @param fit the predicted chances
#' @param obs the outcomes
#' @param groups how many groups to make: once of equally many rows (C), once of equally wide spans of chances (H)
#' @param cases how many cases each row stands for
#' @examples
#' model <- glm(am ~ wt, binomial, mtcars)
#' KivoHosmerLemeshow(fitted(model), mtcars$am, groups = 5)
KivoHosmerLemeshow <- function(fit, obs, groups = 10, cases = 1) {
  rows <- rep(seq_along(fit), cases)
  known <- rows[!is.na(fit[rows]) & !is.na(obs[rows])]
  fit <- fit[known]
  if (any(fit < 0 | fit > 1)) stop("The model gives no chances; a logistic one does.", call. = FALSE)
  levels <- levels(factor(obs[known]))
  if (length(levels) != 2) stop("The target variable must have two different values.", call. = FALSE)
  true <- obs[known] == levels[2]
  compare <- function(breaks, statistic, method) {
    group <- cut(fit, unique(breaks), include.lowest = TRUE)
    expected <- rbind(tapply(fit, group, sum), tapply(1 - fit, group, sum))
    observed <- rbind(tapply(true, group, sum), tapply(!true, group, sum))
    value <- sum((observed - expected)^2 / expected, na.rm = TRUE)
    df <- sum(table(group) > 0) - 2
    structure(list(
      statistic = setNames(value, statistic), parameter = c(df = df),
      p.value = stats::pchisq(value, max(df, 0), lower.tail = FALSE), method = method,
      data.name = paste(count(length(fit), "row"), "in", df + 2, "groups")
    ), class = "htest")
  }
  shares <- seq(0, 1, length.out = groups + 1)
  tests <- Filter(function(test) test$parameter > 0, list(
    C = compare(stats::quantile(fit, shares), "C", "Hosmer-Lemeshow test, groups of equally many rows"),
    H = compare(shares, "H", "Hosmer-Lemeshow test, groups of equal width")
  ))
  # A model of a single group, for instance, fits by itself.
  if (!length(tests)) stop("The model gives too few different chances to test them.", call. = FALSE)
  tests
}
