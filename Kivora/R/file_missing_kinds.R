# SPSS and Stata tell several kinds of missing values apart, such as "refused" and "not asked". In a dataset all are
# missing alike. Those that still are when it is saved become again what they were.

# Gives columns that are ready to be written the missing values and declarations of the file that the dataset came from,
# if that was of one of the `types`.
restore_missing <- function(data, request, types) {
  original <- request$kinds$columns
  if (!isTRUE(request$kinds$type %in% types)) return(data)
  before <- request$kinds$opened
  rows <- trace_rows(before, request$now)
  columns <- trace_columns(before, request$now, rows)
  for (i in which(!is.na(columns))) {
    old <- original[[columns[i]]]
    if (is.null(old) || kind_of_column(old) != kind_of_column(data[[i]])) next
    still <- which(is.na(data[[i]]) & is.na(before[[columns[i]]])[rows])
    data[[i]] <- with_missing(data[[i]], still, old[rows[still]])
  }
  data
}

# Another variable may have had the new name before.
rename_kinds <- function(name, old, new) {
  kinds <- get_note(name, "kinds")
  if (is.null(kinds)) return()
  names <- names(kinds$opened)
  names(kinds$opened) <- replace(replace(names, names == new, ""), names == old, new)
  set_note(name, "kinds", kinds)
}

kind_of_column <- function(column) {
  moment <- intersect(c("Date", "POSIXct", "difftime"), class(column))
  if (length(moment)) moment else mode(unclass(column))
}

with_missing <- function(column, places, old) {
  values <- as.vector(unclass(column))
  values[places] <- as.vector(unclass(old))
  attributes(values) <- attributes(column)
  if (!inherits(old, "haven_labelled_spss")) return(values)
  declared <- haven::labelled_spss(
    as.vector(unclass(values)), attr(column, "labels", TRUE), attr(old, "na_values"), attr(old, "na_range")
  )
  with_traits(declared, column)
}
