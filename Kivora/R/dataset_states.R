# What the workbench knows of a dataset besides its rows.
dataset_state <- function(name) {
  list(
    name = name, split = I(as.character(split_variables(name))),
    unsaved = length(KivoUnsavedDatasets(name)) > 0, version = dataset_version(name)
  )
}

# The grid names rows by their place, and R code may have moved them since it saw them. So every page of rows says which
# version of the dataset it shows, and an edit says on which one it was made. What the grid itself has changed makes no
# new version: it knows where the rows are then.
dataset_version <- function(name) number_of(name, "version", content_in_grid(name))

# Rises whenever the grid's columns are no longer what they were.
layout_number <- function(name, columns) {
  number_of(name, "layout", list(names(columns), vapply(columns, typeof, ""), lapply(columns, attributes)))
}

numbers <- new.env(parent = emptyenv())
numbers$latest <- 0

number_of <- function(name, topic, content) {
  known <- get_note(name, topic)
  if (!is.null(known) && identical(content, known$content)) return(known$number)
  numbers$latest <- numbers$latest + 1
  set_note(name, topic, list(content = content, number = numbers$latest))
  numbers$latest
}

# Lets the grid go on with the version that it has edited.
keep_version <- function(name) {
  known <- get_note(name, "version")
  if (is.null(known) || !is_dataset(name)) return(invisible())
  known$content <- content_in_grid(name)
  set_note(name, "version", known)
}

content_in_grid <- function(name) list(get_dataset(name), padded_layout(name)$rows)

is_dataset <- function(name) is.data.frame(get0(name, envir = globalenv(), inherits = FALSE))
