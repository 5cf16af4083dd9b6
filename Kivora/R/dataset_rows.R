# Cells and rows, as the grid edits them. It counts rows from 0.

KivoEditDatagrid <- function(colname, colceldata = NULL, rowindex, dataSetNameOrIndex) {
  name <- dataSetNameOrIndex
  row <- rowindex + 1
  view <- view_dataset(name)
  before <- cell_texts(view$columns[[colname]][view$rows[row]])
  blank <- padded_layout(name)
  if (is.null(blank)) put_dataset(name, set_cell(get_dataset(name), colname, row, colceldata))
  else type_into_blank(name, blank, colname, row, colceldata)
  texts <- c(before, colceldata %||% NA)
  texts[is.na(texts)] <- "missing"
  tell(type = "text", message = paste0("Row ", row, ", ", colname, ": ", texts[1], " \u2192 ", texts[2]))
}

KivoAddNewDatagridRowAR <- function(rowdata = NULL, rowindex, dataSetNameOrIndex) {
  name <- dataSetNameOrIndex
  blank <- padded_layout(name)
  if (!is.null(blank)) return(shift_rows(name, blank, rowindex, 1))
  data <- insert_row(get_dataset(name), rowindex + 1)
  for (column in which(nzchar(rowdata))) data <- set_cell(data, column, rowindex + 1, rowdata[column])
  put_dataset(name, data)
}

KivoRemoveDatagridRow <- function(rowindex, dataSetNameOrIndex) {
  name <- dataSetNameOrIndex
  blank <- padded_layout(name)
  row <- if (is.null(blank)) rowindex + 1 else match(rowindex + 1, blank$rows)
  if (!is.na(row)) put_dataset(name, remove_row(get_dataset(name), row))
  if (!is.null(blank)) {
    blank$rows <- setdiff(blank$rows, rowindex + 1)
    shift_rows(name, blank, rowindex, -1)
  }
}

shift_rows <- function(name, blank, from, by) {
  later <- blank$rows > from
  blank$rows[later] <- blank$rows[later] + by
  set_note(name, "blank", blank)
  invisible()
}

insert_row <- function(data, at) {
  check_row(at, nrow(data) + 1)
  vctrs::vec_slice(data, append(seq_len(nrow(data)), NA, at - 1))
}

remove_row <- function(data, at) {
  check_row(at, nrow(data))
  vctrs::vec_slice(data, -at)
}

# `text` is what was typed, or NULL for a missing value.
set_cell <- function(data, column, row, text) {
  check_row(row, nrow(data))
  position <- find_column(data, column)
  values <- data[[position]]
  values[row] <- if (is.null(text)) NA else read_typed(values, text, names(data)[position])
  data[[position]] <- values
  data
}

check_row <- function(row, last) {
  if (!row %in% seq_len(last)) stop("The dataset has no row ", row, ".", call. = FALSE)
}

read_typed <- function(column, text, name) {
  is_text <- is.character(column) || is.factor(column)
  if (!is_text && trimws(text) %in% c("", "NA")) return(NA)
  value <- typed_value(column, text)
  if (is.na(value) && !is.nan(value)) {
    wants_texts <- is.numeric(column) && !grepl("[0-9]", text)
    stop(
      "\"", text, "\" doesn't fit: \"", name, "\" holds ", kind_of_values(column), ". The cell stays as it was.",
      if (wants_texts) " For texts, right-click the name of the variable first: Make Character.", call. = FALSE
    )
  }
  value
}

kind_of_values <- function(column) {
  if (inherits(column, "hms")) return("times, written like 14:30")
  switch(measure(column),
    scale = "numbers, written like 1234.5",
    logical = "TRUE and FALSE",
    date = "dates, written like 2024-12-31",
    string = "values that can't be typed",
    "only its own levels; add a new one first"
  )
}
