# What is typed into the grid names rows by their place. In a report that runs again it counts for the same rows only:
# next month somebody else may stand there.

#' Repeat edits of the grid in a report
#'
#' What was typed into the grid is meant for the rows that were there. `KivoRepeatEdits()` makes these edits again if
#' the dataset begins with these rows, as they were before. `KivoMarkRows()` gives the mark that tells this.
#' Where the file was saved with them, `KivoSavedWith()` says so.
#' @param name the name of the dataset
#' @param mark the mark of its rows
#' @param edits the edits, in braces
#' @examples
#' flowers <- iris
#' mark <- KivoMarkRows("flowers")
#' flowers <- iris
#' KivoRepeatEdits("flowers", mark, { KivoRemoveDatagridRow(0, "flowers") })
KivoRepeatEdits <- function(name, mark, edits) {
  if (mark == blank_mark && !exists(name, globalenv(), inherits = FALSE)) new_blank_dataset(name)
  new <- rows_since(get_dataset(name), mark)
  if (!new %in% 0 && mark %in% get_note(name, "done")) {
    return(message("These edits are in \"", name, "\" already."))
  }
  if (is.na(new)) {
    stop(
      "These edits are left out, as \"", name, "\" has other rows or values than when they were made. ",
      "If you have saved it since, they are in it. If not, make them again where they belong.", call. = FALSE
    )
  }
  note_done(name, mark)
  # As in the grid, one that does not fit stops no other.
  home <- parent.frame()
  told <- utils::capture.output(for (edit in as.list(substitute(edits))[-1]) {
    tryCatch(
      {
        if (new) check_known(max(0, eval(edit$rowindex)) + 1, nrow(get_dataset(name)) - new)
        eval(edit, home)
      },
      error = function(problem) warning(conditionMessage(problem), call. = FALSE)
    )
  })
  cat(keep_lines(told), sep = "\n")
  # Analyses of a sheet see it so.
  if (KivoProcessNewDataset(name)) KivoPutEmptyCellsBack(name)
}

blank_mark <- "blank"

#' @rdname KivoRepeatEdits
KivoMarkRows <- function(name) {
  data <- get_dataset(name)
  mark <- paste(c(rows_mark(data), if (length(data)) nrow(data)), collapse = "-")
  note_done(name, mark)
  mark
}

#' @rdname KivoRepeatEdits
#' @param steps the marks of all that had been done to the dataset when its file was saved
# The file may be another one by now.
KivoSavedWith <- function(name, mark, steps) {
  if (!is.na(rows_since(get_dataset(name), mark))) for (step in steps) note_done(name, step)
}

# The code that opens a dataset, and knows what its file holds since it was saved.
saved_code <- function(name) {
  steps <- get_note(name, "done")
  calls <- list(
    call("KivoLoadRefresh", name), if (length(steps)) call("KivoSavedWith", name, KivoMarkRows(name), steps)
  )
  paste(c(KivoOpeningCode(name), unlist(lapply(Filter(length, calls), code_text))), collapse = "\n")
}

# How many rows the dataset has got below those with this mark; NA where these are others now. In older documents, a
# mark doesn't tell how many there were.
rows_since <- function(data, mark) {
  parts <- strsplit(mark, "-")[[1]]
  known <- utils::head(data, if (is.na(parts[2])) nrow(data) else as.numeric(parts[2]))
  if (rows_mark(known) == parts[1]) nrow(data) - nrow(known) else NA
}

# What was typed below the last row would land in other rows.
check_known <- function(row, last) {
  if (row > last) stop("Row ", row, " was typed below the others. It is left out, as another one is there now.")
}

# What is done to a dataset from when it was opened, or made anew.
note_done <- function(name, step) set_note(name, "done", union(get_note(name, "done"), step))

# For large datasets it looks at a part of them.
rows_mark <- function(data) {
  if (!length(data)) return(blank_mark)
  some <- some_of(nrow(data), max(10, 2e5 %/% length(data)))
  texts <- unlist(lapply(data, function(column) cell_texts(column[some])), use.names = FALSE)
  file <- tempfile()
  on.exit(unlink(file))
  writeLines(c(nrow(data), texts), file, useBytes = TRUE)
  substr(unname(tools::md5sum(file)), 1, 8)
}
