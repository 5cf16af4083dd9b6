# Whoever corrects a value in the grid after a result was made, and then runs the whole report, means that result, too.

# Tells of each cell above which other one it belongs: of edits of rows, that is the first one that reads the dataset as it
# was then; any other cell stays where it is. So do edits that the file has had since it was saved.
places_of_cells <- function(cells) {
  code <- lapply(cells, function(text) read_expressions(text = text))
  edits <- which(vapply(code, function(cell) length(cell) && is_call_of(cell[[1]], "KivoRepeatEdits"), NA))
  places <- seq_along(code)
  for (edit in edits) {
    # The dataset, and the mark of its rows.
    called <- as.character(as.list(code[[edit]][[1]])[2:3])
    above <- setdiff(seq_len(edit - 1), edits)
    words <- lapply(code[above], function(cell) unlist(lapply(cell, words_of_code)))
    if (called[2] %in% unlist(words)) next
    is_changing <- vapply(code[above], function(cell) any(vapply(cell, changes_dataset, NA, called[1])), NA)
    is_reading <- vapply(words, function(words) called[1] %in% words, NA)
    places[edit] <- min(edit, above[is_reading & above > max(0, above[is_changing])])
  }
  places
}

changes_dataset <- function(code, name) {
  name %in% c(names_changed(code), if (any(vapply(names_called(code), may_change, NA))) words_of_code(code))
}

# What has changed a dataset shows it anew. What the grid calls to change its variables names it in one way.
may_change <- function(name) {
  name %in% loading ||
    name %in% own_functions && name != "KivoSetDataFrameSplit" && "dataSetNameOrIndex" %in% names(formals(name))
}
