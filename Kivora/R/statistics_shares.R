# Tests of how often the values of a variable occur.

#' Test a share
#'
#' Shows how often each of two values occurs, and tests the share of the first one: in all rows, or compared between
#' groups. Of the numbers 0 and 1, it tests the share of 1, which is their mean.
#' @param formula the variable behind a `~`, as in `~ answer`, and for groups what makes them in front of it, as in
#'   `~ town + answer`
#' @param data a data frame
#' @param test the test: [binom.test()] or [prop.test()]
#' @param ... its further arguments
#' @examples
#' KivoTestShare(~ vs, mtcars, binom.test, p = 0.5)
#' KivoTestShare(~ gear + vs, mtcars, prop.test)
KivoTestShare <- function(formula, data, test, ...) {
  counts <- stats::xtabs(formula, data)
  variable <- utils::tail(names(dimnames(counts)), 1)
  compares <- length(dim(counts)) == 2
  # Levels that no longer occur don't count, unless there are just two. A group without cases has no share.
  if (compares) {
    counts <- counts[rowSums(counts) > 0, , drop = FALSE]
    if (nrow(counts) < 2) stop("There is a single group, and nothing to compare it with.", call. = FALSE)
    if (ncol(counts) > 2) counts <- counts[, colSums(counts) > 0, drop = FALSE]
    KivoFormat(cbind(100 * proportions(counts, 1), Total = 100, Count = rowSums(counts)), "Percentage Table",
               perTableFooter = table_of_counts_note(counts))
  } else {
    if (length(counts) > 2) counts <- counts[counts > 0]
    KivoFormat(counts, "Counts", perTableFooter = table_of_counts_note(counts))
    if (length(counts) > 2) return(cat("ERROR: The target variable has more than 2 unique values"))
    if (length(counts) == 1) return(cat("ERROR: The target variable has a single unique value"))
    counts <- rbind(counts)
  }
  has_mean <- is.numeric(data[[variable]]) && identical(colnames(counts), c("0", "1"))
  if (has_mean) counts <- counts[, 2:1, drop = FALSE]
  found <- test(counts, ...)
  share <- paste("share of", variable, "=", colnames(counts)[1])
  if (compares) {
    found$data.name <- share
    names(found$estimate) <- rownames(counts)
    if (nrow(counts) == 2) found$null.value <- c("share in the first group above minus that in the second" = 0)
  } else {
    found$data.name <- variable
    names(found$estimate) <- sub("s", "S", share)
    names(found$null.value) <- share
  }
  KivoFormat(found, perTableFooter = if (!compares && !has_mean) test_of_other_note(found, colnames(counts)[2]))
}

# The first value is often "no".
test_of_other_note <- function(found, other) {
  one_sided <- found$alternative != "two.sided"
  if (found$null.value != 0.5 || one_sided) paste0(
    "For the share of ", other, ", test against ", 1 - found$null.value, if (one_sided) " in the other direction", "."
  )
}

#' Compare counts with those to expect
#'
#' Tests for each variable, by the chi-squared test, whether its values occur as often as expected.
#' @param data a data frame of the variables
#' @param expected the share of each value; without it, all are to occur equally often
#' @examples
#' KivoTestCounts(mtcars["cyl"], expected = c(0.4, 0.2, 0.4))
KivoTestCounts <- function(data, expected = NULL) {
  for (variable in names(data)) {
    counts <- table(data[[variable]])
    if (!sum(counts)) stop("No row has a value of \"", variable, "\".", call. = FALSE)
    shares <- expected %||% rep(1 / length(counts), length(counts))
    if (!isTRUE(all.equal(sum(shares), 1))) stop("Sum of all the proportions must =1", call. = FALSE)
    if (length(shares) != length(counts)) {
      stop("You must enter a proportion for each level of factor variable ", variable, call. = FALSE)
    }
    test <- stats::chisq.test(counts, p = shares)
    test$data.name <- variable
    KivoFormat(
      cbind(Observed = test$observed, Expected = test$expected, Residuals = test$residuals),
      paste("Frequencies for variable", variable),
      perTableFooter = c(
        if (any(counts == 0)) "Levels without cases count, too, unless you drop them before.", table_of_counts_note(counts)
      )
    )
    KivoFormat(test)
  }
}
