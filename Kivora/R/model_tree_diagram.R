# Draws a tree of rpart: the variable that each node asks for, the answers, and what the leaves predict.
KivoTreeDiagram <- function(tree, title = NULL) {
  nodes <- tree_nodes(tree)
  leaves <- nodes[nodes$leaf, ]
  branches <- transform(nodes[-1, ], from_x = nodes$x[parent], from_y = nodes$y[parent])
  # Near the lower end, where the answers have room beside each other.
  answers <- transform(branches, x = 0.65 * x + 0.35 * from_x, y = 0.65 * y + 0.35 * from_y)
  size <- max(2, 4 - nrow(leaves) / 8)
  fill <- if (is.numeric(leaves$value)) {
    ggplot2::scale_fill_gradient(low = "#eef3fb", high = "#7fa8dc")
  } else {
    ggplot2::scale_fill_manual(values = grDevices::hcl.colors(nlevels(leaves$value), "Pastel 1"), drop = FALSE)
  }
  ggplot2::ggplot(nodes, ggplot2::aes(x, y)) +
    ggplot2::geom_segment(ggplot2::aes(xend = from_x, yend = from_y), branches, colour = "grey60") +
    ggplot2::geom_label(ggplot2::aes(label = answer), answers, size = size, label.size = 0) +
    ggplot2::geom_label(ggplot2::aes(label = text), nodes[!nodes$leaf, ], size = size, fontface = "bold") +
    ggplot2::geom_label(ggplot2::aes(label = text, fill = value), leaves, size = size) +
    fill +
    ggplot2::scale_x_continuous(expand = ggplot2::expansion(add = 0.6)) +
    ggplot2::scale_y_continuous(expand = ggplot2::expansion(add = 0.4)) +
    ggplot2::labs(title = title) +
    ggplot2::theme_void() +
    ggplot2::theme(legend.position = "none", plot.title = ggplot2::element_text(hjust = 0.5))
}

# A row for each node, from the root down and from left to right. The children of node k have the numbers 2k and 2k + 1.
tree_nodes <- function(tree) {
  frame <- tree$frame
  number <- as.numeric(rownames(frame))
  parent <- match(number %/% 2, number)
  leaf <- frame$var == "<leaf>"
  x <- cumsum(leaf)
  for (i in rev(which(!leaf))) x[i] <- mean(x[which(parent == i)])

  asked <- as.character(frame$var)
  # R writes the answers with the variable before them: "age>=40", "town=Bonn,Ulm".
  answer <- substring(labels(tree, digits = 5, minlength = 0), nchar(asked[parent]) + 1)
  answer <- gsub(",", ", ", sub("^=", "", sub("^>=", "\u2265 ", answer)))
  answer <- vapply(answer, function(text) paste(strwrap(text, 24), collapse = "\n"), "", USE.NAMES = FALSE)

  predicted <- leaf_predictions(tree)
  text <- ifelse(leaf, predicted$text, asked)
  data.frame(x, y = -floor(log2(number)), parent, leaf, value = predicted$value, text, answer)
}

# A number with how many rows it stands for, or a level with its share of them.
leaf_predictions <- function(tree) {
  frame <- tree$frame
  levels <- attr(tree, "ylevels")
  if (is.null(levels)) {
    return(list(value = frame$yval, text = paste0(format(frame$yval, digits = 3, trim = TRUE), "\nn = ", frame$n)))
  }
  counts <- frame$yval2[, 1 + seq_along(levels), drop = FALSE]
  share <- counts[cbind(seq_len(nrow(frame)), frame$yval)] / rowSums(counts)
  value <- factor(levels[frame$yval], levels)
  list(value = value, text = paste0(value, "\n", round(100 * share), " % of ", frame$n))
}
