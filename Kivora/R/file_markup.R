# Tables in XML and HTML files.

# Each child of the root is a row; each child of a row is a cell, named after its column.
KivoReadXml <- function(file) {
  rows <- xml2::xml_children(xml2::read_xml(file))
  cells <- xml2::xml_children(rows)
  names <- xml2::xml_name(cells)
  arrange_cells(rows, cells, match(names, unique(names)), unique(names))
}

KivoReadHtml <- function(file, table = "Table 1") {
  tables <- find_tables(file)
  rows <- xml2::xml_find_all(tables[[match(table, name_tables(tables))]], ".//tr")
  cells <- xml2::xml_children(rows)
  columns <- sequence(xml2::xml_length(rows))
  data <- arrange_cells(rows, cells, columns, paste0("V", seq_len(max(columns))))
  if (xml2::xml_name(cells[[1]]) != "th") return(data)
  setNames(data[-1, , drop = FALSE], unlist(data[1, ]))
}

html_tables <- function(file) name_tables(find_tables(file))

name_tables <- function(tables) paste("Table", seq_along(tables))

find_tables <- function(file) {
  # A page that doesn't tell its encoding would be taken for Latin-1.
  encoding <- if (all(validUTF8(readLines(file, warn = FALSE)))) "UTF-8" else ""
  tables <- xml2::xml_find_all(xml2::read_html(file, encoding = encoding), "//table[.//tr/*]")
  if (!length(tables)) stop("The page has no table.", call. = FALSE)
  tables
}

# An empty cell stands for a missing value.
arrange_cells <- function(rows, cells, columns, names) {
  table <- matrix(NA_character_, length(rows), length(names), dimnames = list(NULL, names))
  texts <- trimws(xml2::xml_text(cells))
  table[cbind(rep(seq_along(rows), xml2::xml_length(rows)), columns)] <- replace(texts, texts == "", NA)
  as.data.frame(table)
}

write_xml <- function(data, file) {
  cells <- lapply(names(data), function(name) element(name, escape(as_texts(data[[name]]))))
  rows <- element("row", do.call(paste0, cells))
  write_text(c("<?xml version=\"1.0\" encoding=\"UTF-8\"?>", "<dataset>", rows, "</dataset>"), file)
}

write_html <- function(data, file) {
  cells <- lapply(data, function(column) element("td", escape(as_texts(column))))
  header <- element("tr", paste(element("th", escape(names(data))), collapse = ""))
  rows <- element("tr", do.call(paste0, unname(cells)))
  write_text(c("<!doctype html>", "<meta charset=\"utf-8\">", "<table>", header, rows, "</table>"), file)
}

write_text <- function(lines, file) writeLines(enc2utf8(lines), file, useBytes = TRUE)
