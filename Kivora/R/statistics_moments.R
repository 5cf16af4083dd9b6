# Tests of a sample's shape, and its moments.

# A row for each variable. `test` is a function that gives a test of R's kind; where it refuses a variable, its reason
# stands instead. `describe` adds the alternative hypothesis in words, `counts` how many values there are and how many
# are missing.
KivoTestEach <- function(data, test, ..., describe = FALSE, counts = FALSE) {
  rows <- lapply(names(data), function(name) {
    x <- data[[name]]
    row <- tryCatch({
      found <- test(x, ...)
      row <- named_row(as.list(found$statistic), `p-value` = found$p.value)
      if (describe) cbind(row, `Alternative Hypothesis` = rk.describe.alternative(found)) else row
    }, error = function(error) named_row(Error = conditionMessage(error)))
    row <- cbind(`Variable Name` = name, row)
    if (counts) cbind(row, Length = length(x), NAs = sum(is.na(x))) else row
  })
  table <- dplyr::bind_rows(rows)
  if (!is.null(table$Error)) table$Error[is.na(table$Error)] <- ""
  table
}

# Can the variables come from normal distributions? A small p-value speaks against it.
Kivo_Shapiro_Wilk_normality_test <- function(data = get_dataset(dataset)[vars], vars, dataset) {
  list(`Shapiro-Wilk normality test` = KivoTestEach(as.data.frame(data), stats::shapiro.test, counts = TRUE))
}

# D'Agostino (1970): does the sample lean to one side?
KivoAgostinoTest <- function(x, alternative = "two.sided") {
  x <- enough_values(x, 8)
  n <- length(x)
  skewness <- KivoSkewness(x)
  scaled <- skewness * sqrt((n + 1) * (n + 3) / (6 * (n - 2)))
  kurtosis <- 3 * (n^2 + 27 * n - 70) * (n + 1) * (n + 3) / ((n - 2) * (n + 5) * (n + 7) * (n + 9))
  w <- sqrt(2 * (kurtosis - 1)) - 1
  z <- asinh(scaled / sqrt(2 / (w - 1))) / sqrt(log(w) / 2)
  shape_test("D'Agostino test of skewness", c(skewness = 0), alternative, z, `skewness estimator (skew)` = skewness)
}

# Anscombe and Glynn (1983): are the tails as heavy as a normal distribution's?
KivoAnscombeTest <- function(x, alternative = "two.sided") {
  x <- enough_values(x, 5)
  n <- length(x)
  kurtosis <- KivoKurtosis(x)
  variance <- 24 * n * (n - 2) * (n - 3) / ((n + 1)^2 * (n + 3) * (n + 5))
  scaled <- (kurtosis - 3 * (n - 1) / (n + 1)) / sqrt(variance)
  skewness <- 6 * (n^2 - 5 * n + 2) / ((n + 7) * (n + 9)) * sqrt(6 * (n + 3) * (n + 5) / (n * (n - 2) * (n - 3)))
  a <- 6 + 8 / skewness * (2 / skewness + sqrt(1 + 4 / skewness^2))
  # A sample flatter than the formula reaches would else turn into one with heavy tails.
  ratio <- (1 - 2 / a) / max(0, 1 + scaled * sqrt(2 / (a - 4)))
  z <- (1 - 2 / (9 * a) - ratio^(1 / 3)) / sqrt(2 / (9 * a))
  shape_test(
    "Anscombe-Glynn test of kurtosis", c(kurtosis = 3), alternative, z, `Kurtosis estimator (kurt)` = kurtosis
  )
}

# Bonett and Seier (2002): the same from the mean distance to the mean, which outliers sway less.
KivoBonettTest <- function(x, alternative = "two.sided") {
  x <- enough_values(x, 5)
  distances <- abs(x - mean(x))
  tau <- mean(distances)
  kurtosis <- 13.29 * (log(sqrt(mean(distances^2))) - log(tau))
  z <- sqrt(length(x) + 2) * (kurtosis - 3) / 3.54
  shape_test(
    "Bonett-Seier test of Geary's kurtosis", c(kurtosis = 3), alternative, z, `Kurtosis estimator (tau)` = tau
  )
}

enough_values <- function(x, least) {
  x <- x[!is.na(x)]
  if (length(x) < least) stop("The test needs at least ", least, " values.", call. = FALSE)
  if (all(x == x[1])) stop("All values are equal.", call. = FALSE)
  x
}

shape_test <- function(method, null, alternative, z, ...) {
  p_value <- switch(
    match.arg(alternative, c("two.sided", "greater", "less")),
    two.sided = 2 * stats::pnorm(-abs(z)), greater = stats::pnorm(-z), less = stats::pnorm(z)
  )
  structure(list(
    statistic = c(..., `Transformation (z)` = z), p.value = p_value, alternative = alternative,
    null.value = null, method = method
  ), class = "htest")
}

# The mean of a power of the values, or of their distances from the mean; a row for each variable.
KivoMoments <- function(data, order = 1, central = FALSE, absolute = FALSE, na.rm = FALSE, counts = FALSE) {
  moments <- vapply(data, function(x) {
    if (na.rm) x <- x[!is.na(x)]
    if (central) x <- x - mean(x)
    if (absolute) x <- abs(x)
    mean(x^order)
  }, 0)
  table <- named_row(`Variable Name` = names(data), Moment = unname(moments))
  if (counts) cbind(table, Length = nrow(data), NAs = unname(colSums(is.na(data)))) else table
}
