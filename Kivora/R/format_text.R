# Tables as LaTeX, as Markdown and as plain text.

table_latex <- function(table) {
  sides <- c(rep("l", length(table$labels)), ifelse(vapply(table$cells, `[[`, NA, "figures"), "r", "l"))
  row <- function(...) paste0("  ", paste(..., sep = " & "), " \\\\")
  spans <- vapply(table$spans, function(texts) {
    runs <- rle(texts)
    cells <- sprintf("\\multicolumn{%d}{c}{%s}", runs$lengths, latex(runs$values))
    row(paste(c(rep("", length(table$labels)), cells), collapse = " & "))
  }, "")
  columns <- all_columns(table)
  paste(c(
    "\\begin{table}",
    if (!is.null(table$title)) paste0("\\caption{", latex(table$title), "}"),
    "\\centering",
    paste0("\\setlength{\\tabcolsep}{", as.numeric(settings$latex_column_space), "pt}"),
    paste0("\\begin{tabular}{", paste(sides, collapse = ""), "}"),
    "  \\toprule",
    if (has_heads(table)) c(spans, row(paste(latex(names(columns)), collapse = " & ")), "  \\midrule"),
    if (table$rows) do.call(row, unname(lapply(columns, latex))),
    "  \\bottomrule",
    "\\end{tabular}",
    if (length(table$notes)) paste0("\\par\\footnotesize ", latex(table$notes)),
    "\\end{table}"
  ), collapse = "\n")
}

latex <- function(texts) {
  named <- c(
    "\\" = "backslash", "~" = "asciitilde", "^" = "asciicircum", "<" = "less", ">" = "greater", "|" = "bar"
  )
  vapply(strsplit(texts, ""), function(signs) {
    escaped <- sub("([&%$#_{}])", "\\\\\\1", signs)
    paste(ifelse(signs %in% names(named), paste0("\\text", named[signs], "{}"), escaped), collapse = "")
  }, "")
}

# Of this, pandoc makes tables in any kind of file. What is too wide for a page goes on below, as R prints it.
table_markdown <- function(table) {
  columns <- all_columns(with_long_heads(table))
  longest <- function(texts) max(0, nchar(texts))
  words <- vapply(strsplit(names(columns), " "), longest, 0)
  # Long texts break their lines.
  widths <- pmin(pmax(vapply(columns, longest, 0), words), 30) + 3
  is_label <- seq_along(columns) <= length(table$labels)
  room <- max(25, 80 - sum(widths[is_label]))
  used <- Reduce(function(used, width) if (used + width > room) width else used + width, widths[!is_label], accumulate = TRUE)
  blocks <- split(which(!is_label), cumsum(used == widths[!is_label]))
  paste(c(
    if (!is.null(table$title)) c(paste("Table:", markdown(table$title)), ""),
    unlist(lapply(blocks, function(block) {
      shown <- c(which(is_label), block)
      c(markdown_rows(columns[shown], widths[shown], are_figures(table)[shown]), "")
    })),
    markdown(paste(table$notes, collapse = "\n"))
  ), collapse = "\n")
}

# The lines below the heads tell how the columns share the room.
markdown_rows <- function(columns, widths, figures) {
  row <- function(...) paste0("| ", paste(..., sep = " | "), " |")
  texts <- lapply(columns, function(texts) markdown(gsub("\n", " ", texts, fixed = TRUE)))
  lines <- paste0(strrep("-", widths), ifelse(figures, ":", ""))
  c(do.call(row, as.list(markdown(names(columns)))), do.call(row, as.list(lines)), do.call(row, unname(texts)))
}

# Texts that Markdown shows as they stand.
markdown <- function(texts) {
  gsub("\n", "\\\n", gsub("([\\\\`*_<>$|~^@&])", "\\\\\\1", texts), fixed = TRUE)
}

# Below each other, as R prints a data frame.
table_text <- function(table) {
  columns <- all_columns(with_long_heads(table))
  padded <- Map(function(texts, head, right) {
    formatC(c(head, texts), width = max(nchar(c(head, texts))), flag = if (right) "" else "-")
  }, columns, names(columns), are_figures(table))
  paste(c(table$title, do.call(paste, unname(padded)), table$notes), collapse = "\n")
}

# Where a head can't stand above several others, it stands in front of each.
with_long_heads <- function(table) {
  for (span in rev(table$spans)) {
    table$heads <- paste0(span, ifelse(nzchar(span) & nzchar(table$heads), ": ", ""), table$heads)
  }
  table
}

are_figures <- function(table) c(logical(length(table$labels)), vapply(table$cells, `[[`, NA, "figures"))

# The columns as texts by their heads, those that name the rows among them.
all_columns <- function(table) {
  cells <- lapply(table$cells, function(cells) paste0(cells$texts, cells$tails))
  labels <- without_repeats(table$labels)
  setNames(c(labels, cells), c(names(labels) %||% character(length(labels)), table$heads))
}
