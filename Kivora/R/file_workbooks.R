# Excel workbooks. One that is written back keeps all that the person didn't change.

sheet_names <- function(file) readxl::excel_sheets(file)

# By itself, read_excel() takes the dates of a column that holds a text, too, for plain numbers, and those of headers.
read_sheet <- function(file, request) {
  cells <- read_with(
    "readxl::read_excel", file, sheet = request$wsName, col_names = FALSE, col_types = "list", .name_repair = "minimal"
  )
  mend_with("KivoJoinCells", cells)
}

# Makes variables of columns whose cells were read one by one. The first row names them.
KivoJoinCells <- function(cells) {
  if (!nrow(cells)) return(cells)
  names(cells) <- vapply(cells, function(column) cell_label(column[[1]]), "")
  cells <- cells[-1, ]
  cells[] <- lapply(cells, join_cells)
  cells
}

cell_label <- function(value) {
  if (is.na(value)) "" else if (is.object(value)) moment_texts(value) else as_texts(value)
}

join_cells <- function(cells) {
  if (!length(cells)) return(logical())
  values <- unlist(cells, use.names = FALSE)
  moments <- vapply(cells, is.object, NA)
  if (!any(moments) && !is.character(values)) return(values)
  texts <- vapply(cells, is.character, NA)
  others <- !is.na(values) & !texts & !moments
  if (!any(moments, others)) return(values)
  if (!any(texts, others)) return(times_or_durations(.POSIXct(values, "UTC")))
  # Among texts, a number may be one of the codes, or the text a mark for a missing value.
  values[moments] <- moment_texts(.POSIXct(vapply(cells[moments], as.double, 0), "UTC"))
  values[others] <- as_texts(vapply(cells[others], as.double, 0))
  typed <- guess_type(replace(values, values %in% "NA", NA))
  if (is.character(typed)) values else typed
}

moment_texts <- function(times) {
  texts <- clock_texts(times)
  hours <- which(day_numbers(times) < 1)
  texts[hours] <- as_texts(times_or_durations(times[hours]))
  texts
}

clock_texts <- function(times) sub(" 00:00:00$", "", time_texts(clock_times(times)))

# What the clocks of their own zone say at these times, as universal times.
clock_times <- function(times) as.POSIXct(as.POSIXlt(times), tz = "UTC")

# Hours and minutes alone are counted from the first day of the workbook's calendar.
times_or_durations <- function(times) {
  days <- day_numbers(times)
  if (all(days < 366, na.rm = TRUE) && any(days %% 1 > 0, na.rm = TRUE)) hms::as_hms(round(days * 86400, 3)) else times
}
