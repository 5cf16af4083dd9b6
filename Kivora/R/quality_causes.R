#' Draw a fishbone diagram
#'
#' Shows in groups what may bring about an effect.
#' @param effect what is to be explained
#' @param causes a table with a column for each group of causes; empty cells don't count
#' @param main,sub the title, and a note below
#' @examples
#' causes <- data.frame(People = c("new", "tired"), Machine = c("worn", "cold"), Material = c("damp", ""))
#' KivoCauseEffectDiagram("Cracks", causes)
KivoCauseEffectDiagram <- function(effect, causes, main = "", sub = "") {
  pairs <- ceiling(length(causes) / 2)
  groups <- lapply(causes, function(cells) {
    texts <- trimws(as.character(cells))
    unique(texts[!is.na(texts) & nzchar(texts)])
  })
  broken <- lapply(groups, break_names, 76 / pairs)
  if (letters_scale(broken, pairs) > letters_scale(groups, pairs)) groups <- broken
  # Each pair of bones, one above and one below, has a place of width 1 on the spine.
  bones <- data.frame(group = break_names(names(groups), 56 / pairs), foot = ceiling(seq_along(groups) / 2))
  bones$side <- rep_len(c(1, -1), nrow(bones))
  twigs <- do.call(rbind, Map(function(texts, foot, side) {
    height <- seq_along(texts) / (length(texts) + 1)
    data.frame(text = texts, x = rep(foot, length(texts)) - slant * height, y = side * height)
  }, groups, bones$foot, bones$side))

  lines <- strwrap(effect, 16)
  ggplot2::ggplot() +
    ggplot2::annotate("segment", x = 0.1, xend = pairs + 0.15, y = 0, yend = 0, linewidth = 1.2, color = "gray30") +
    ggplot2::geom_segment(
      ggplot2::aes(x = foot - slant, xend = foot, y = side, yend = 0), bones, linewidth = 0.8, color = "steelblue"
    ) +
    ggplot2::geom_label(
      ggplot2::aes(foot - slant, side * 1.08, label = group), bones,
      fill = "steelblue", color = "white", fontface = "bold"
    ) +
    ggplot2::geom_segment(ggplot2::aes(x = x - 0.5, xend = x, y = y, yend = y), twigs, color = "gray60") +
    ggplot2::geom_text(
      ggplot2::aes(x - 0.02, y, label = text), twigs, hjust = 1, vjust = -0.2, lineheight = 0.9,
      size = 3.2 * letters_scale(groups, pairs)
    ) +
    # The effect takes a fifth of the width. A long word gets smaller letters.
    ggplot2::annotate(
      "label", x = pairs + 0.18, y = 0, label = paste(lines, collapse = "\n"), hjust = 0, fontface = "bold",
      size = 3.9 * min(1, 16 / max(nchar(lines), 1))
    ) +
    ggplot2::scale_x_continuous(limits = c(0, (pairs + 0.2) / 0.8)) +
    ggplot2::scale_y_continuous(limits = c(-1.15, 1.15)) +
    ggplot2::labs(title = main, caption = sub) +
    ggplot2::theme_void(base_size = 13) +
    ggplot2::theme(plot.margin = ggplot2::margin(10, 10, 10, 10))
}

# How far a bone leans to the left.
slant <- 0.25

# Many causes on a bone, or long ones, need smaller letters.
letters_scale <- function(groups, pairs) {
  lines <- strsplit(unlist(groups), "\n")
  if (!length(lines)) return(1)
  min(1, 14 / (max(lengths(groups)) + 1) / max(lengths(lines)), 76 / pairs / max(nchar(unlist(lines))))
}
