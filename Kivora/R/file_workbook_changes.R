# What a person changed in a table, told cell by cell, so that nothing else of its sheet needs to be written.

# Which lines of the old table the rows and columns of the new one were (NA for those that are new), and the cells that
# now say something else. Row 0 holds the headers, if there are any.
find_table_changes <- function(old, new, headers) {
  rows <- trace_rows(old, new)
  columns <- follow(trace_columns(old, new, rows), length(old))
  named <- if (length(headers)) which(is.na(columns) | names(new) != names(old)[columns]) else integer()
  texts <- as.character(headers[named])
  heads <- list2DF(list(row = 0 * named, column = named, kind = rep("text", length(named)), text = texts))
  cells <- lapply(seq_along(new), function(column) {
    before <- if (is.na(columns[column])) rep(NA, nrow(old)) else old[[columns[column]]]
    values <- as_before(new[[column]], before)
    if (identical(values, before) && identical(rows, seq_along(before))) return(NULL)
    was <- cell_values(before[rows])
    is <- cell_values(values)
    changed <- which(is$kind != was$kind | is$text != was$text)
    place <- list(row = changed, column = rep(column, length(changed)))
    list2DF(c(place, lapply(is, `[`, changed)))
  })
  list(rows = rows, columns = columns, cells = do.call(vctrs::vec_rbind, c(list(heads), cells)))
}

# What the cells of a sheet say for the values of a column.
cell_values <- function(column) {
  moment <- intersect(names(moment_formats), class(column))
  if (length(moment)) {
    days <- day_numbers(column)
    early <- moment != "hms" & days < first_day
    kind <- ifelse(early, "text", moment)
    text <- as_texts(days)
    text[which(early)] <- clock_texts(column[which(early)])
  } else if (is.numeric(column)) {
    kind <- ifelse(is.infinite(column), "text", "number")
    text <- as_texts(column)
  } else if (is.logical(column)) {
    kind <- rep("logical", length(column))
    text <- as.character(as.integer(column))
  } else {
    text <- cell_texts(column)
    kind <- rep("text", length(column))
  }
  blank <- is.na(column) | text == ""
  list(kind = replace(kind, blank, "blank"), text = replace(text, blank, ""))
}

# The calendar of Excel begins in 1900, with a day too many in its second month.
first_day <- 61

# Days and their fractions as Excel counts them, by the clock of the time's own zone.
day_numbers <- function(times) {
  if (inherits(times, "hms")) return(as.double(times) / 86400)
  days <- as.double(clock_times(times)) / 86400
  days + ifelse(days < -25508, 25568, 25569)
}
