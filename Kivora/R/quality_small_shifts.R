# Charts that add samples up, and so find small shifts of the mean that last.

# Page's cumulative sums (1954): how far the means have drifted above and below the center line, in standard errors.
# Only what exceeds half the shift to detect counts.
KivoCusum <- function(data, newdata = NULL, decision.interval = 5, se.shift = 1, data.name = "") {
  means <- process_means(data, newdata)
  sums <- drift((means$points$mean - means$figures$Mean) / means$points$error, se.shift / 2)
  points <- do.call(rbind, lapply(names(sums), function(series) cbind(means$points, value = sums[[series]], series)))
  lines <- data.frame(CL = 0, LCL = rep(-decision.interval, nrow(points)), UCL = decision.interval)
  figures <- named_row(means$figures, `Decision interval` = decision.interval, `Shift to detect` = se.shift)
  control_chart(points, lines, paste("Cusum chart for", data.name), "Cumulative sum in standard errors", figures)
}

# `z` tells how far each sample is from the center line.
drift <- function(z, allowance) {
  add <- function(sum, step) max(0, sum + step - allowance)
  list(above = Reduce(add, z, 0, accumulate = TRUE)[-1], below = -Reduce(add, -z, 0, accumulate = TRUE)[-1])
}

# Roberts' moving averages (1959): each sample counts `lambda`, all those before it the rest.
KivoEwma <- function(data, newdata = NULL, nsigmas = 3, lambda = 0.2, data.name = "") {
  if (!(lambda > 0 && lambda <= 1)) stop("The smoothing parameter must lie between 0 and 1.", call. = FALSE)
  means <- process_means(data, newdata)
  center <- means$figures$Mean
  means$points$value <- moving_average(means$points$mean, center, lambda)
  spread <- function(before, error) sqrt(((1 - lambda) * before)^2 + (lambda * error)^2)
  reach <- nsigmas * Reduce(spread, means$points$error, 0, accumulate = TRUE)[-1]
  lines <- data.frame(CL = center, LCL = center - reach, UCL = center + reach)
  figures <- named_row(means$figures, Sigmas = nsigmas, Lambda = lambda)
  control_chart(means$points, lines, paste("EWMA chart for", data.name), "Moving average", figures)
}

moving_average <- function(x, start, lambda) {
  Reduce(function(before, now) (1 - lambda) * before + lambda * now, x, start, accumulate = TRUE)[-1]
}

# The mean of each sample, and what the process is like by those that are not new.
process_means <- function(data, newdata) {
  known <- measured_samples(data)
  new <- if (!is.null(newdata)) measured_samples(newdata)
  samples <- cbind(rbind(known, new), new = rep(c(FALSE, TRUE), c(nrow(known), NROW(new) * !is.null(new))))
  samples <- samples[samples$size > 0, ]
  known <- samples[!samples$new, ]
  deviation <- process_deviation(known)
  points <- data.frame(samples[c("label", "mean", "new")], error = deviation / sqrt(samples$size))
  list(
    points = points,
    figures = named_row(Mean = stats::weighted.mean(known$mean, known$size), `Std. deviation` = deviation)
  )
}
