# A chart with many panels, names or entries in its legend gets a taller page than others. Its width stays, so that texts
# are as large as in all other results.

prepare_charts <- function() {
  give_room("ggplot2", "ggplot", function(x) ggplot2::ggplotGrob(x))
  give_room("patchwork", "patchwork", function(x) patchwork::patchworkGrob(x))
}

# `make` gives what is drawn of a chart of that class, which newer versions of the package call by its full name.
give_room <- function(package, class, make) {
  setHook(packageEvent(package, "onLoad"), function(...) {
    for (name in c(class, paste0(package, "::", class))) {
      original <- utils::getS3method("print", name, optional = TRUE, envir = asNamespace(package))
      if (is.null(original)) next
      for (generic in c("print", "plot")) registerS3method(generic, name, in_room(original, make), baseenv())
    }
  })
}

in_room <- function(original, make) {
  force(original)
  function(x, newpage = is.null(vp), vp = NULL, ...) {
    if (!newpage || !is.null(vp) || !draws_here()) return(original(x, newpage, vp, ...))
    ggplot2::set_last_plot(x)
    draw_chart(make(x))
    invisible(x)
  }
}

draw_chart <- function(chart) {
  # Other packages may build their charts in ways of their own, which are drawn as they are.
  pictures$height <- tryCatch(min(chart_height(chart), 40), error = function(error) 0)
  chart <- tryCatch(keep_title_free(keep_end_labels(spread_circles(chart))), error = function(error) chart)
  grid::grid.newpage()
  grid::grid.draw(chart)
}

# Whether the next plot goes to the results, and not to a file that the code has opened.
draws_here <- function() {
  number <- grDevices::dev.cur()
  number == 1 || any(vapply(pictures$devices, function(device) device$number == number && is_open(device), NA))
}

# Goes on to a page of the height that the next plot needs. The one before it keeps what par() has set.
fit_page <- function() {
  needed <- pictures$height %||% 0
  pictures$height <- NULL
  tall <- pictures$tall
  # The code may have opened a file since.
  if (!is.null(tall) && grDevices::dev.cur() == tall$number) {
    grDevices::dev.off()
    if (tall$before > 1) grDevices::dev.set(tall$before)
    pictures$tall <- NULL
  }
  before <- grDevices::dev.cur()
  if (needed <= if (before > 1) grDevices::dev.size()[2] else pictures$size[2] / text_size) return()
  open_device(height = text_size * needed)
  pictures$tall <- pictures$devices[[length(pictures$devices)]]
  pictures$tall$before <- before
}

# In inches: what stands around the panels, and the room that these need for themselves, their names and legends.
chart_height <- function(chart) {
  parts <- function(names) chart$grobs[grepl(names, chart$layout$name)]
  rows <- sum(grid::unitType(chart$heights) == "null")
  names <- vapply(parts("^axis-[lr]"), function(axis) sum(vapply(texts_of(axis), lines_height, 0)), 0)
  panels <- max(rows * max(if (rows > 1) 1.2, names), legend_height(chart))
  inches(sum(chart$heights)) + panels
}

# The first and the last label of an axis may reach beyond their panel: into another one's labels, or out of the page.
keep_end_labels <- function(chart) {
  panels <- which(grid::unitType(chart$widths) == "null")
  widths <- inches(chart$widths)
  panel <- (grDevices::dev.size()[1] - sum(widths)) / length(panels)
  reach <- vapply(panels, function(column) {
    axes <- chart$grobs[chart$layout$l == column & grepl("^axis-[bt]", chart$layout$name)]
    texts <- unlist(lapply(axes, texts_of), recursive = FALSE)
    Reduce(pmax, lapply(texts, labels_reach, panel), c(left = 0, right = 0))
  }, c(left = 0, right = 0))
  # The columns before, between and after the panels.
  ends <- c(panels - 1, length(widths))
  room <- diff(c(0, cumsum(widths)[ends]))
  lacking <- pmax(0, c(reach["left", ], 0) + c(0, reach["right", ]) + 0.1 - room)
  chart$widths[ends] <- chart$widths[ends] + grid::unit(lacking, "inches")
  chart
}

# The labels around a circle reach out of its panel, and would lie on those of the next one, or on the legend.
spread_circles <- function(chart) {
  panels <- which(grepl("^panel", chart$layout$name))
  columns <- unique(chart$layout$l[panels])
  rows <- unique(chart$layout$t[panels])
  if (!isTRUE(chart$respect)) return(chart)
  size <- c(grDevices::dev.size()[1], max(grDevices::dev.size()[2], pictures$height))
  panel <- min((size - c(inches(sum(chart$widths)), inches(sum(chart$heights)))) / c(length(columns), length(rows)))
  texts <- unlist(lapply(chart$grobs[panels], texts_of), recursive = FALSE)
  reach <- Reduce(pmax, lapply(texts, labels_reach, panel), c(left = 0, right = 0))
  chart$widths[columns - 1] <- chart$widths[columns - 1] + grid::unit(reach[["left"]], "inches")
  chart$widths[columns + 1] <- chart$widths[columns + 1] + grid::unit(reach[["right"]], "inches")
  chart
}

# How far labels go beyond the left and the right end of their panel.
labels_reach <- function(text, panel) {
  # Those around a circle have no place on an axis.
  at <- if (all(grid::unitType(text$x) == "native")) as.numeric(text$x)
  if (!length(at) || anyNA(at)) return(c(left = 0, right = 0))
  width <- cospi(text$rot / 180) * vapply(seq_along(at), function(i) {
    inches(grid::grobWidth(grid::textGrob(text$label[i], gp = text$gp)))
  }, 0)
  c(left = max(text$hjust * width - at * panel), right = max((1 - text$hjust) * width - (1 - at) * panel))
}

legend_height <- function(chart) {
  legends <- Filter(function(legend) length(legend$heights) > 0, chart$grobs[grepl("^guide-box", chart$layout$name)])
  max(0, vapply(legends, function(legend) inches(sum(legend$heights)), 0))
}

# A legend may be higher than the square panel beside it, and would reach into the title.
keep_title_free <- function(chart) {
  row <- which(grid::unitType(chart$heights) == "null")
  column <- which(grid::unitType(chart$widths) == "null")
  if (!isTRUE(chart$respect) || length(row) != 1 || length(column) != 1) return(chart)
  width <- grDevices::dev.size()[1] - inches(sum(chart$widths))
  panel <- width * as.numeric(chart$heights[row]) / as.numeric(chart$widths[column])
  lacking <- max(0, legend_height(chart) - panel)
  chart$heights[row + c(-1, 1)] <- chart$heights[row + c(-1, 1)] + grid::unit(lacking / 2, "inches")
  chart
}

inches <- function(unit) grid::convertWidth(unit, "inches", valueOnly = TRUE)

texts_of <- function(grob) {
  if (inherits(grob, "text")) list(grob) else unlist(lapply(c(grob$children, grob$grobs), texts_of), recursive = FALSE)
}

lines_height <- function(text) {
  lines <- lengths(strsplit(as.character(text$label), "\n", fixed = TRUE))
  sum(lines) * 1.2 * text$gp$fontsize / 72
}
