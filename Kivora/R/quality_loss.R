#' What it costs to miss a target
#'
#' By Taguchi's loss function, the loss grows with the square of the distance from the target, also within the
#' tolerance.
#' @param data a data frame
#' @param variable the name of the variable with the measured values
#' @param Delta the tolerance: how far from the target a value may be
#' @param Y0 the target
#' @param L0 the loss where the tolerance ends
#' @param size how many units are made, for the total loss
#' @param output `"plot"`, `"text"` or `"both"`
#' @param sub a line below the title
#' @examples
#' KivoLossFunction(morley, "Speed", Delta = 200, Y0 = 800, L0 = 5)
KivoLossFunction <- function(data, variable, Delta, Y0, L0, size = NULL, output = "both", sub = "") {
  output <- match.arg(output, c("both", "plot", "text"))
  x <- data[[variable]]
  if (!is.numeric(x)) stop("The measured variable must hold numbers.", call. = FALSE)
  x <- x[!is.na(x)]
  k <- L0 / Delta^2
  deviation <- mean((x - Y0)^2)
  figures <- named_row(
    Values = length(x), `Loss coefficient` = k, `Mean squared deviation` = deviation, `Average loss per unit` = k * deviation
  )
  if (!is.null(size)) figures$`Total loss` <- size * k * deviation
  if (output != "text") print(draw_loss(x, k, Delta, Y0, variable, sub))
  if (output != "plot") KivoFormat(figures, "Loss Function Analysis")
  invisible(figures)
}

draw_loss <- function(x, k, delta, target, name, sub) {
  loss <- function(x) k * (x - target)^2
  reach <- 1.15 * max(delta, abs(x - target))
  limits <- data.frame(at = target + c(-delta, 0, delta), name = c("LSL", "Target", "USL"))
  ggplot2::ggplot(data.frame(x), ggplot2::aes(x)) +
    ggplot2::geom_vline(ggplot2::aes(xintercept = at), limits, color = "gray50", linetype = "dashed") +
    ggplot2::geom_function(fun = loss, color = "steelblue", linewidth = 0.8) +
    ggplot2::geom_point(ggplot2::aes(y = loss(x)), color = "darkorange3", alpha = 0.6) +
    ggplot2::geom_vline(xintercept = mean(x), color = "darkorange3") +
    ggplot2::scale_x_continuous(
      limits = target + c(-reach, reach),
      sec.axis = ggplot2::dup_axis(name = NULL, breaks = limits$at, labels = limits$name)
    ) +
    ggplot2::labs(
      title = "Loss Function Analysis", subtitle = sub, x = name, y = "Loss per unit",
      caption = paste("The orange line is the mean,", signif(mean(x), 5))
    ) +
    ggplot2::theme_minimal()
}
