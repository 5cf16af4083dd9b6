# The charts of a gage study: what varies how much, and how appraisers and parts differ.

# `names` are the variables by their roles: value, part and appraiser.
draw_gage_study <- function(study, variation, names, main, sub) {
  cells <- stats::aggregate(value ~ part + appraiser, study, function(x) c(mean = mean(x), range = diff(range(x))))
  cells <- data.frame(cells[1:2], cells$value)
  repeats <- nrow(study) / nrow(cells)
  process <- list(nsigmas = 3, mean = mean(study$value), deviation = mean(cells$range) / d2(repeats))
  # Three charts stand beside each other.
  axis <- function(names) {
    ggplot2::scale_x_discrete(
      labels = scales::label_wrap(30), guide = ggplot2::guide_axis(check.overlap = TRUE, angle = KivoNameAngle(names, 3))
    )
  }
  # In charts by appraisers, the parts may have no room for their names. They stand there as in the other charts.
  is_crowded <- KivoNameAngle(study$part, 3 * nlevels(study$appraiser)) > 0
  chart <- function(column, type) {
    lines <- unlist(shewhart_lines(repeats, c(process, type = type)))
    ggplot2::ggplot(cells, ggplot2::aes(part, .data[[column]])) +
      ggplot2::geom_hline(yintercept = lines[["CL"]], color = "gray40") +
      ggplot2::geom_hline(yintercept = lines[c("LCL", "UCL")], color = "gray40", linetype = "dashed") +
      ggplot2::geom_line(ggplot2::aes(group = 1), color = "steelblue") +
      ggplot2::geom_point(color = "steelblue", size = 1) +
      ggplot2::scale_x_discrete(breaks = if (is_crowded) NULL else ggplot2::waiver()) +
      ggplot2::facet_wrap(~appraiser, nrow = 1, labeller = ggplot2::label_wrap_gen(12)) +
      ggplot2::labs(title = paste(type, "chart by", names["appraiser"]))
  }
  values <- function(by) {
    ggplot2::ggplot(study, ggplot2::aes(.data[[by]], value)) +
      ggplot2::geom_point(color = "gray60", size = 1) +
      (if (nlevels(study[[by]]) > 1) {
        ggplot2::stat_summary(ggplot2::aes(group = 1), fun = mean, geom = "line", color = "steelblue")
      }) +
      ggplot2::stat_summary(fun = mean, geom = "point", color = "steelblue", size = 2) +
      axis(study[[by]]) +
      ggplot2::labs(title = paste(names["value"], "by", names[by]))
  }
  interaction <- ggplot2::ggplot(cells, ggplot2::aes(part, mean, color = appraiser, group = appraiser)) +
    ggplot2::geom_line() +
    ggplot2::geom_point(size = 1) +
    axis(study$part) +
    ggplot2::scale_color_viridis_d(end = 0.85) +
    ggplot2::labs(title = paste(names["part"], "by", names["appraiser"]), color = NULL)

  look <- list(
    ggplot2::labs(x = NULL, y = NULL), ggplot2::theme_minimal(base_size = 9),
    ggplot2::theme(plot.title = ggplot2::element_text(size = 9), legend.position = "bottom")
  )
  plots <- list(
    variation_bars(variation), values("part"), values("appraiser"),
    interaction, chart("range", "R"), chart("mean", "xbar")
  )
  patchwork::wrap_plots(lapply(plots, `+`, look), ncol = 3) +
    patchwork::plot_annotation(title = main, subtitle = sub)
}

variation_bars <- function(variation) {
  sources <- c(
    `Gage R&R` = "Total gage R&R", Repeat = "  Repeatability", Reprod = "  Reproducibility", Part = "Part-to-part"
  )
  sources <- sources[sources %in% rownames(variation)]
  shares <- variation[sources, grep("^%", names(variation))]
  bars <- data.frame(
    source = factor(names(sources), names(sources)), percent = unlist(shares, use.names = FALSE),
    share = rep(factor(names(shares), names(shares)), each = length(sources))
  )
  ggplot2::ggplot(bars, ggplot2::aes(source, percent, fill = share)) +
    ggplot2::geom_col(position = "dodge") +
    ggplot2::scale_fill_brewer() +
    ggplot2::labs(title = "Components of variation, in percent", fill = NULL)
}
