#' Draw a Pareto chart
#'
#' Bars go from the most frequent cause to the rarest, and a line shows what they add up to. `KivoParetoTable()` gives the
#' same figures in the order of the counts.
#' @param counts how often each cause came, with its name
#' @param xlab,ylab,ylab2 the names of the axes: below, left and right
#' @param cumperc the marks of the axis on the right, in percent
#' @param main the title
#' @examples
#' KivoParetoChart(c(scratched = 27, bent = 12, stained = 5, broken = 2), main = "Defects")
KivoParetoChart <- function(counts, xlab = NULL, ylab = "Frequency", ylab2 = "Cumulative percentage",
                            cumperc = seq(0, 100, by = 25), main = "") {
  counts <- sort(counts[!is.na(counts)], decreasing = TRUE)
  total <- sum(counts)
  if (any(counts < 0) || total == 0) stop("The counts must not be negative, nor all zero.", call. = FALSE)
  bars <- data.frame(name = factor(names(counts), names(counts)), count = as.vector(counts))
  ggplot2::ggplot(bars, ggplot2::aes(name, count)) +
    ggplot2::geom_col(fill = "steelblue", width = 0.85) +
    ggplot2::geom_line(ggplot2::aes(y = cumsum(count), group = 1), color = "darkorange3") +
    ggplot2::geom_point(ggplot2::aes(y = cumsum(count)), color = "darkorange3", size = 2) +
    ggplot2::scale_y_continuous(
      expand = ggplot2::expansion(c(0, 0.05)),
      sec.axis = ggplot2::sec_axis(~ 100 * . / total, name = ylab2, breaks = cumperc, labels = paste0(cumperc, "%"))
    ) +
    ggplot2::labs(title = main, x = xlab, y = ylab) +
    ggplot2::theme_minimal() +
    ggplot2::theme(panel.grid.major.x = ggplot2::element_blank(), panel.grid.minor = ggplot2::element_blank())
}

#' @rdname KivoParetoChart
#' @param digits how many decimals the percentages have
KivoParetoTable <- function(counts, digits = 1) {
  whole <- function(numbers) format(numbers, scientific = FALSE, trim = TRUE, drop0trailing = TRUE)
  percent <- function(numbers) sprintf("%.*f", as.integer(digits), 100 * numbers / sum(counts))
  rbind(
    Count = whole(counts), `Cum Count` = whole(cumsum(counts)), Percent = percent(counts), `Cum %` = percent(cumsum(counts))
  )
}
