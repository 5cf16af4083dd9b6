# Tables as LaTeX and as plain text.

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

# Below each other, as R prints a data frame.
table_text <- function(table) {
  for (span in table$spans) table$heads <- paste0(span, ifelse(nzchar(span), ": ", ""), table$heads)
  columns <- all_columns(table)
  figures <- c(logical(length(table$labels)), vapply(table$cells, `[[`, NA, "figures"))
  padded <- Map(function(texts, head, right) {
    formatC(c(head, texts), width = max(nchar(c(head, texts))), flag = if (right) "" else "-")
  }, columns, names(columns), figures)
  paste(c(table$title, do.call(paste, unname(padded)), table$notes), collapse = "\n")
}

# The columns as texts by their heads, those that name the rows among them.
all_columns <- function(table) {
  cells <- lapply(table$cells, function(cells) paste0(cells$texts, cells$tails))
  labels <- without_repeats(table$labels)
  setNames(c(labels, cells), c(names(labels) %||% character(length(labels)), table$heads))
}
