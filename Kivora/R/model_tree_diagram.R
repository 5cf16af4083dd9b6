#' Draw a decision tree
#'
#' Shows the variable that each node asks for, the answers, and what the leaves predict. A large tree becomes a list
#' with a line for each answer.
#' @param tree what [rpart::rpart()] has made
#' @param title the title
#' @examples
#' KivoTreeDiagram(rpart::rpart(Species ~ ., iris), "Iris")
KivoTreeDiagram <- function(tree, title = NULL) {
  nodes <- tree_nodes(tree)
  is_small <- sum(nodes$leaf) <= 9 && all(lengths(answer_lines(nodes)) <= 2)
  fill <- if (is.numeric(nodes$value)) {
    ggplot2::scale_fill_gradient(low = "#eef3fb", high = "#7fa8dc")
  } else {
    ggplot2::scale_fill_manual(values = grDevices::hcl.colors(nlevels(nodes$value), "Pastel 1"), drop = FALSE)
  }
  (if (is_small) upright_tree(nodes) else listed_tree(nodes)) +
    fill +
    ggplot2::labs(title = title) +
    ggplot2::theme_void() +
    ggplot2::theme(legend.position = "none", plot.title = ggplot2::element_text(hjust = 0.5))
}

upright_tree <- function(nodes) {
  count <- sum(nodes$leaf)
  nodes$x <- cumsum(nodes$leaf)
  for (i in rev(which(!nodes$leaf))) nodes$x[i] <- mean(nodes$x[which(nodes$parent == i)])
  nodes$y <- -nodes$depth
  branches <- transform(nodes[-1, ], from_x = nodes$x[parent], from_y = nodes$y[parent])
  # Near the lower end, where the answers have room beside each other.
  answers <- transform(branches, x = 0.65 * x + 0.35 * from_x, y = 0.65 * y + 0.35 * from_y)
  answers$answer <- vapply(answer_lines(nodes)[-1], paste, "", collapse = "\n")
  size <- max(2, 4 - count / 8)
  ggplot2::ggplot(nodes, ggplot2::aes(x, y)) +
    ggplot2::geom_segment(ggplot2::aes(xend = from_x, yend = from_y), branches, colour = "grey60") +
    ggplot2::geom_label(ggplot2::aes(label = answer), answers, size = size, label.size = 0) +
    ggplot2::geom_label(ggplot2::aes(label = asked), nodes[!nodes$leaf, ], size = size, fontface = "bold") +
    ggplot2::geom_label(ggplot2::aes(label = predicted, fill = value), nodes[nodes$leaf, ], size = size) +
    ggplot2::scale_x_continuous(expand = ggplot2::expansion(add = 0.6)) +
    ggplot2::scale_y_continuous(expand = ggplot2::expansion(add = 0.4))
}

# In lines that have room beside those of the next branch; a word that is too long for one counts as several.
answer_lines <- function(nodes) {
  width <- 75 %/% sum(nodes$leaf)
  lapply(nodes$answer, function(answer) {
    lines <- strwrap(answer, width + 1)
    if (any(nchar(lines) > width)) strsplit(answer, "")[[1]] else lines
  })
}

listed_tree <- function(nodes) {
  nodes$x <- nodes$depth
  nodes$y <- -seq_len(nrow(nodes))
  lines <- transform(nodes[-1, ], from_y = nodes$y[parent])
  room <- 80 - 4 * lines$depth
  sign <- ifelse(grepl("^[<\u2265]", lines$answer), " ", ": ")
  lines$text <- paste0(nodes$asked[lines$parent], sign, mapply(shorten_answer, lines$answer, room))
  leaves <- transform(nodes[nodes$leaf, ], predicted = gsub("\n", ", ", predicted))
  # Behind the longest text.
  end <- max(lines$depth + nchar(lines$text) / 3.8) + 5
  ggplot2::ggplot(lines, ggplot2::aes(x, y)) +
    ggplot2::geom_segment(ggplot2::aes(x = x - 0.8, xend = x - 0.8, yend = from_y - 0.4), colour = "grey60") +
    ggplot2::geom_segment(ggplot2::aes(x = x - 0.8, xend = x - 0.1, yend = y), colour = "grey60") +
    ggplot2::geom_text(ggplot2::aes(label = text), hjust = 0, size = 3) +
    ggplot2::geom_label(ggplot2::aes(end, label = predicted, fill = value), leaves, hjust = 1, size = 3) +
    ggplot2::scale_x_continuous(limits = c(0, max(30, end)))
}

# As many levels as there is room for.
shorten_answer <- function(answer, room) {
  levels <- strsplit(answer, ", ", fixed = TRUE)[[1]]
  shown <- max(1, sum(cumsum(nchar(levels) + 2) <= room))
  more <- length(levels) - shown
  paste0(toString(levels[seq_len(shown)]), if (more > 0) paste(" and", more, "more"))
}

# A row for each node, each before its children. Those of node k have the numbers 2k and 2k + 1.
tree_nodes <- function(tree) {
  number <- as.numeric(rownames(tree$frame))
  parent <- match(number %/% 2, number)
  asked <- as.character(tree$frame$var)
  data.frame(
    parent, depth = floor(log2(number)), leaf = asked == "<leaf>", asked, answer = tree_answers(tree, asked[parent]),
    leaf_predictions(tree)
  )
}

# R writes them with the variable before them: "age>=40", "town=Bonn,Ulm".
tree_answers <- function(tree, asked) {
  answers <- substring(labels(tree, digits = 5, minlength = 0), nchar(asked) + 1)
  data <- tryCatch(model_data(tree), error = function(error) NULL)
  dates <- which(asked %in% names(Filter(function(column) inherits(column, "Date"), as.list(data))))
  # Trees part dates halfway between two days.
  days <- as.numeric(sub(".*[<=]", "", labels(tree, digits = 15)[dates]))
  answers[dates] <- paste(sub("[0-9. ].*", "", answers[dates]), as.Date(ceiling(days), "1970-01-01"))
  gsub(",", ", ", sub("^=", "", sub("^>= *", "\u2265 ", answers)))
}

# A number with how many rows it stands for, or a level with its share of them.
leaf_predictions <- function(tree) {
  frame <- tree$frame
  levels <- attr(tree, "ylevels")
  if (is.null(levels)) {
    numbers <- format(frame$yval, digits = 3, trim = TRUE)
    return(data.frame(value = frame$yval, predicted = paste0(numbers, "\nn = ", frame$n)))
  }
  # The columns of counts and of chances end with the last level that has rows.
  counts <- frame$yval2[, 1 + seq_len(ncol(frame$yval2) / 2 - 1), drop = FALSE]
  share <- counts[cbind(seq_len(nrow(frame)), frame$yval)] / rowSums(counts)
  value <- factor(levels[frame$yval], levels)
  data.frame(value, predicted = paste0(value, "\n", round(100 * share), " % of ", frame$n))
}
