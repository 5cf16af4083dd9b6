# What KivoFormat shows, line by line: a table's title, its rows with "|" between the cells, its notes; or a text.
shown_lines <- function(...) {
  messages <- told(KivoFormat(...))
  unlist(lapply(unname(messages), function(message) c(message$caption, lines_of(message$message, message$type))))
}

lines_of <- function(text, type) {
  if (type != "html") return(strsplit(text, "\n")[[1]])
  page <- xml2::read_html(gsub("<br>", "\n", text, fixed = TRUE), encoding = "UTF-8")
  lines <- xml2::xml_find_all(page, "//caption | //tr | //p")
  vapply(lines, function(line) {
    cells <- xml2::xml_children(line)
    if (length(cells)) paste(xml2::xml_text(cells), collapse = "|") else xml2::xml_text(line)
  }, "")
}

# The workbench's settings as they were, after the test.
local_settings <- function(..., frame = parent.frame()) {
  before <- as.list(settings)
  withr::defer(list2env(before, settings), frame)
  set(...)
}
