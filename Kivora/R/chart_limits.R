# Charts by ggplot2 of more groups, panels or names than a page has room for.

# Smoothing many points takes long, and gives the same each time that the chart is drawn.
compute_once <- function(layer) {
  computed <- NULL
  ggplot2::ggproto(NULL, layer, compute_statistic = function(self, data, layout) {
    if (is.null(computed)) {
      if (!inherits(layer$stat, "StatIdentity")) refuse_endless_groups(data)
      computed <<- ggplot2::ggproto_parent(layer, self)$compute_statistic(data, layout)
    }
    computed
  })
}

# Curves of many groups may also take more memory than there is.
refuse_endless_groups <- function(data) {
  groups <- vctrs::vec_unique_count(data[names(data) %in% c("PANEL", "group")])
  if (groups > 10000) {
    stop(errorCondition(class = "endless_groups", paste0(
      "The chart would need figures for each of ", count(groups, "group"), ". Choose variables with fewer values, or lump ",
      "the rare ones first: Variables > Factor Levels."
    )))
  }
}

# No page has room for more panels or names, and ggplot2 would work on them for many minutes.
most_parts <- 500

refuse_endless_panels <- function(facet) {
  ggplot2::ggproto(NULL, facet, compute_layout = function(self, data, params) {
    layout <- ggplot2::ggproto_parent(facet, self)$compute_layout(data, params)
    if (nrow(layout) > most_parts) {
      stop("The chart would have ", count(nrow(layout), "panel"), ", for the values of: ",
           toString(names(c(params$facets, params$rows, params$cols))), ". Lump the rare ones first: Variables > Factor Levels.",
           call. = FALSE)
    }
    layout
  })
}

# The scales again, without names on their axis or in their legend.
unnamed_scales <- function(built) {
  names <- vapply(built$plot$scales$scales, function(scale) {
    if (!scale$is_discrete() || is.null(scale$breaks)) return(0L)
    # Each panel may have values of its own.
    panels <- built$layout[[paste0("panel_scales_", scale$aesthetics[1])]] %||% list(scale)
    max(vapply(panels, function(scale) length(scale$get_limits()), 0L))
  }, 0L)
  endless <- which(names > most_parts)
  if (length(endless)) message("No page has room for the names of ", count(max(names), "value"), ", so they are left out.")
  lapply(built$plot$scales$scales[endless], function(scale) {
    scale <- scale$clone()
    scale$breaks <- NULL
    scale
  })
}
