# What describes a sample beside R's own mean() and sd().

# The standard error of the mean.
kivostderr <- function(x) {
  x <- x[!is.na(x)]
  stats::sd(x) / sqrt(length(x))
}

# How far the sample leans to one side; a normal distribution has 0.
KivoSkewness <- function(x, na.rm = FALSE) standardized_moment(x, 3, na.rm)

# How heavy the tails are; a normal distribution has 3.
KivoKurtosis <- function(x, na.rm = FALSE) standardized_moment(x, 4, na.rm)

standardized_moment <- function(x, order, na.rm) {
  if (na.rm) x <- x[!is.na(x)]
  apart <- x - mean(x)
  # A single value has no shape.
  if (isTRUE(all(apart == 0))) return(NA_real_)
  # The last digits are noise: a symmetric sample leans to neither side.
  round(mean(apart^order) / mean(apart^2)^(order / 2), 12)
}

# The most frequent value; of several, the first.
getmode <- function(x, na.rm = TRUE) {
  values <- unique(if (na.rm) x[!is.na(x)] else x)
  values[which.max(tabulate(match(x, values)))]
}

variance <- function(x, ...) stats::var(x, ...)

pigamma <- function(x, deriv = 0) psigamma(x, deriv)
