# What describes a sample beside R's own mean() and sd().

#' Describe a sample
#'
#' Beside R's own [mean()] and [sd()]: the standard error of the mean, the most frequent value (of several, the first),
#' the variance, how far the sample leans to one side, and how heavy its tails are. A normal distribution has a skewness
#' of 0 and a kurtosis of 3.
#' @param x the values
#' @examples
#' kivostderr(faithful$waiting)
#' getmode(faithful$waiting)
#' KivoSkewness(faithful$waiting)
kivostderr <- function(x) {
  x <- x[!is.na(x)]
  stats::sd(x) / sqrt(length(x))
}

#' @rdname kivostderr
#' @param na.rm whether to leave out missing values
KivoSkewness <- function(x, na.rm = FALSE) standardized_moment(x, 3, na.rm)

#' @rdname kivostderr
KivoKurtosis <- function(x, na.rm = FALSE) standardized_moment(x, 4, na.rm)

standardized_moment <- function(x, order, na.rm) {
  if (na.rm) x <- x[!is.na(x)]
  apart <- x - mean(x)
  # A single value has no shape.
  if (isTRUE(all(apart == 0))) return(NA_real_)
  # The last digits are noise: a symmetric sample leans to neither side.
  round(mean(apart^order) / mean(apart^2)^(order / 2), 12)
}

#' @rdname kivostderr
getmode <- function(x, na.rm = TRUE) {
  values <- unique(if (na.rm) x[!is.na(x)] else x)
  values[which.max(tabulate(match(x, values)))]
}

#' @rdname kivostderr
#' @param ... further arguments of [var()]
variance <- function(x, ...) stats::var(x, ...)

#' Let fewer values stand for many
#'
#' Gives a sample as it is, or every so-manieth of its sorted values and says so. They have the same distribution.
#' @param x the values
#' @param most how many there may be
#' @examples
#' stem(KivoFewerValues(rnorm(1e5)))
KivoFewerValues <- function(x, most = 1000) {
  x <- sort(x)
  each <- ceiling(length(x) / most)
  if (each < 2) return(x)
  message("Each leaf stands for ", count(each), " values.")
  x[seq(ceiling(each / 2), length(x), by = each)]
}

#' The polygamma function
#'
#' Is another name of [psigamma()].
#' @param x numbers
#' @param deriv which derivative to take
#' @examples
#' pigamma(2, deriv = 1)
pigamma <- function(x, deriv = 0) psigamma(x, deriv)
