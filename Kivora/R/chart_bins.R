# Values such as whole numbers lie in even steps, and bins that don't fit these show peaks and gaps that are not in the
# data. Gives a width near that of so many bins, of which each holds as many steps; nothing for other values, whose bins
# may be of any width.
KivoBinWidth <- function(values, bins) {
  values <- sort(unique(as.numeric(values[is.finite(values)])))
  if (length(values) < 2) return()
  step <- min(diff(values))
  steps <- (values - values[1]) / step
  if (any(abs(steps - round(steps)) > 1e-3)) return()
  step * max(1, round(max(steps) / (bins - 1)))
}
