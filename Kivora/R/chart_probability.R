# The layers of P-P and Q-Q plots, for ggplot2, which has only the points and the line of the latter.

#' Compare a sample with a distribution
#'
#' These are layers for a chart of ggplot2. `KivoQQPlot()` plots the values of a sample beside those to expect from a
#' distribution, `KivoPPPlot()` the probabilities. Points near the line speak for the distribution.
#' @param ... how to draw the points: `distribution` is the end of a name such as [pnorm()], that is `"norm"`, and
#'   `dparams` a list of its parameters, which else come from the sample. With `line = TRUE` there is a line to compare
#'   with, with `band = TRUE` a band that holds 95 percent of such samples, point by point, and with `detrend = TRUE`
#'   the line is level. `alpha` makes the points transparent
#' @examples
#' library(ggplot2)
#' ggplot(faithful, aes(sample = waiting)) + KivoQQPlot(distribution = "norm", line = TRUE, band = TRUE)
KivoPPPlot <- function(...) probability_layers(pp_points, ...)
#' @rdname KivoPPPlot
KivoQQPlot <- function(...) probability_layers(qq_points, ...)

probability_layers <- function(find_points, distribution = "norm", dparams = list(), line = FALSE, band = FALSE,
                               detrend = FALSE, alpha = 1) {
  compute <- function(data, scales, na.rm) {
    points <- find_points(data$sample, distribution, dparams)
    if (detrend) points[-1] <- points[-1] - points$expected
    # A single value tells of no distribution. Without a place, it would cost all groups their bands.
    placed <- stats::complete.cases(points)
    if (!na.rm && !all(placed)) warning("A group with a single value is not in the chart.", call. = FALSE)
    points[placed, ]
  }
  stat <- ggplot2::ggproto(
    "StatProbability", ggplot2::Stat, required_aes = "sample", dropped_aes = "sample", compute_group = compute,
    default_aes = ggplot2::aes(x = ggplot2::after_stat(x), y = ggplot2::after_stat(y))
  )
  # One layer is enough to tell of the values that are left out.
  layer <- function(geom, mapping = NULL, na.rm = TRUE, ...) {
    ggplot2::layer(geom, stat, mapping = mapping, position = "identity", params = list(na.rm = na.rm, ...))
  }
  list(
    # Without lines, but with the color, which tells the groups apart.
    if (band) layer("ribbon", alpha = 0.2, linetype = 0),
    if (line) layer("line", ggplot2::aes(y = ggplot2::after_stat(expected))),
    layer("point", na.rm = FALSE, alpha = alpha)
  )
}

pp_points <- function(sample, distribution, dparams) {
  sample <- sort(sample)
  probability <- distribution_function("p", distribution, dparams, sample)
  chances <- order_chances(length(sample))
  data.frame(x = chances$middle, y = probability(sample), expected = chances$middle,
             ymin = chances$low, ymax = chances$high)
}

qq_points <- function(sample, distribution, dparams) {
  sample <- sort(sample)
  quantiles <- distribution_function("q", distribution, dparams, sample)
  chances <- order_chances(length(sample))
  x <- quantiles(chances$middle)
  # The line through the quartiles, which outliers do not sway. It is flat where all values are the same.
  quartiles <- c(0.25, 0.75)
  rise <- diff(stats::quantile(sample, quartiles, names = FALSE))
  slope <- if (rise) rise / diff(quantiles(quartiles)) else 0
  start <- stats::quantile(sample, 0.25, names = FALSE) - slope * quantiles(0.25)
  line <- function(x) start + slope * x
  data.frame(x, y = sample, expected = line(x),
             ymin = line(quantiles(chances$low)), ymax = line(quantiles(chances$high)))
}

# The cumulative probability of the smallest, the second smallest and so on of `count` values follows a beta
# distribution.
order_chances <- function(count) {
  rank <- seq_len(count)
  bound <- function(chance) stats::qbeta(chance, rank, count + 1 - rank)
  list(middle = stats::ppoints(count), low = bound(0.025), high = bound(0.975))
}

distribution_function <- function(kind, distribution, dparams, sample) {
  if (!length(dparams)) dparams <- fit_distribution(sample, distribution)
  compute <- getExportedValue("stats", paste0(kind, distribution))
  function(at) do.call(compute, c(list(at), dparams))
}

# The parameters with which the distribution is most likely to give the sample.
fit_distribution <- function(sample, distribution) {
  centre <- mean(sample)
  # These three need a first guess: what fits the mean, and the variance where there are two parameters.
  start <- switch(distribution,
    beta = c(shape1 = centre, shape2 = 1 - centre) * (centre * (1 - centre) / stats::var(sample) - 1),
    chisq = c(df = centre),
    f = c(df1 = 5, df2 = if (centre > 1) 2 * centre / (centre - 1) else 10)
  )
  guess <- if (!is.null(start)) list(start = as.list(start), lower = 1e-3)
  names <- c(norm = "normal", exp = "exponential", chisq = "chi-squared")
  name <- if (distribution %in% names(names)) names[[distribution]] else distribution
  # The search for these two fails where values are large, as incomes are, or tiny.
  spread <- stats::IQR(sample)
  units <- if (distribution %in% c("cauchy", "gamma") && spread > 0) spread else 1
  fitted <- tryCatch(do.call(MASS::fitdistr, c(list(sample / units, name), guess)), error = function(cnd) {
    stop("The values do not fit the distribution \"", distribution, "\". Enter its parameters.", call. = FALSE)
  })
  sizes <- c(location = units, scale = units, rate = 1 / units)[names(fitted$estimate)]
  as.list(fitted$estimate * replace(sizes, is.na(sizes), 1))
}
