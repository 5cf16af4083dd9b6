# Whoever corrects a value in the grid after a result was made, and then runs the whole report, means that result, too.

# Tells of each cell above which other one it belongs: of edits of rows, that is the first one that reads the dataset as it
# was then; any other cell stays where it is.
places_of_cells <- function(cells) {
  code <- lapply(cells, function(text) read_expressions(text = text))
  edits <- which(vapply(code, function(cell) length(cell) && is_call_of(cell[[1]], "KivoRepeatEdits"), NA))
  places <- seq_along(code)
  for (edit in edits) {
    name <- as.character(first_argument(code[[edit]][[1]]))[1]
    above <- setdiff(seq_len(edit - 1), edits)
    changing <- Filter(function(cell) any(vapply(code[[cell]], changes_dataset, NA, name)), above)
    reading <- Filter(function(cell) name %in% unlist(lapply(code[[cell]], words_of_code)), above)
    places[edit] <- min(edit, reading[reading > max(0, changing)])
  }
  places
}

changes_dataset <- function(code, name) {
  name %in% c(names_changed(code), if (any(vapply(names_called(code), may_change, NA))) words_of_code(code))
}

# What has changed a dataset shows it anew. What the grid calls to change its variables names it in one way.
may_change <- function(name) {
  startsWith(name, "KivoLoadRefresh") ||
    name %in% own_functions && name != "KivoSetDataFrameSplit" && "dataSetNameOrIndex" %in% names(formals(name))
}
