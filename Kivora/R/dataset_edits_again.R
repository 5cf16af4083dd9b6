# What is typed into the grid names rows by their place. In a report that runs again it counts for the same rows only:
# next month somebody else may stand there.

#' Repeat edits of the grid in a report
#'
#' What was typed into the grid is meant for the rows that were there. `KivoRepeatEdits()` makes these edits again if
#' the dataset is what it was before them. `KivoMarkRows()` gives the mark that tells this.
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
  if (rows_mark(get_dataset(name)) != mark) {
    if (mark %in% get_note(name, "done")) return(message("These edits are in \"", name, "\" already."))
    stop(
      "These edits are left out, as they were made on other rows of \"", name, "\". Make them again where they belong.",
      call. = FALSE
    )
  }
  KivoMarkRows(name)
  # As in the grid, one that does not fit stops no other.
  for (edit in as.list(substitute(edits))[-1]) {
    tryCatch(eval(edit, parent.frame()), error = function(problem) warning(conditionMessage(problem), call. = FALSE))
  }
  # Analyses of a sheet see it so.
  if (KivoProcessNewDataset(name)) KivoPutEmptyCellsBack(name)
}

blank_mark <- "blank"

#' @rdname KivoRepeatEdits
KivoMarkRows <- function(name) {
  mark <- rows_mark(get_dataset(name))
  note_done(name, mark)
  mark
}

# What is done to a dataset from when it was opened, or made anew.
note_done <- function(name, step) set_note(name, "done", union(get_note(name, "done"), step))

# For large datasets it looks at a part of them.
rows_mark <- function(data) {
  if (!length(data)) return(blank_mark)
  some <- unique(round(seq(min(1, nrow(data)), nrow(data), length.out = max(10, 2e5 %/% length(data)))))
  texts <- unlist(lapply(data, function(column) cell_texts(column[some])), use.names = FALSE)
  file <- tempfile()
  on.exit(unlink(file))
  writeLines(c(nrow(data), texts), file, useBytes = TRUE)
  substr(unname(tools::md5sum(file)), 1, 8)
}
