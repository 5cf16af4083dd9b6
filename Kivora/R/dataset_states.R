# What the workbench knows of a dataset besides its rows.
dataset_state <- function(name) {
  list(
    name = name, split = I(as.character(split_variables(name))),
    unsaved = length(KivoUnsavedDatasets(name)) > 0, version = grid_numbers(name)$version
  )
}

# `version` rises whenever anything but the grid has changed the dataset: its rows are then fetched anew. `order` rises
# only when rows may stand elsewhere since: the grid names them by their place, and an edit says in which order it saw
# them. What the grid changes itself raises neither, as it knows where the rows are then.
grid_numbers <- function(name) {
  known <- get_note(name, "grid")
  content <- content_in_grid(name)
  if (!identical(content, known$content)) {
    order <- if (are_in_place(known$content, content)) known$order else next_number()
    known <- list(content = content, version = next_number(), order = order)
    set_note(name, "grid", known)
  }
  known[c("version", "order")]
}

# Whether every row stands where it did: either nothing in the rows has changed, or what hasn't tells them all apart.
are_in_place <- function(before, now) {
  if (!identical(before$rows, now$rows) || !identical(nrow(before$data), nrow(now$data))) return(FALSE)
  old <- names(before$data)
  kept <- old[vapply(old, function(name) identical(before$data[[name]], now$data[[name]]), NA)]
  if (length(kept) %in% c(0, length(old))) return(length(kept) > 0)
  # Columns of some classes can't be compared.
  tryCatch(!vctrs::vec_duplicate_any(vctrs::new_data_frame(unclass(now$data)[kept])), error = function(error) FALSE)
}

# Rises whenever the grid's columns are no longer what they were.
layout_number <- function(name, columns) {
  content <- list(names(columns), vapply(columns, typeof, ""), lapply(columns, attributes))
  known <- get_note(name, "layout")
  if (identical(content, known$content)) return(known$number)
  number <- next_number()
  set_note(name, "layout", list(content = content, number = number))
  number
}

numbers <- new.env(parent = emptyenv())
numbers$latest <- 0

# The time comes in because the grid may still know numbers of an earlier session.
next_number <- function() numbers$latest <- max(numbers$latest + 1, floor(unclass(Sys.time())))

# Lets the grid go on with the numbers that it has edited.
keep_numbers <- function(name) {
  known <- get_note(name, "grid")
  if (is.null(known) || !is_dataset(name)) return(invisible())
  known$content <- content_in_grid(name)
  set_note(name, "grid", known)
}

content_in_grid <- function(name) list(data = get_dataset(name), rows = padded_layout(name)$rows)

# The dataset as the grid has last seen it.
seen_in_grid <- function(name) get_note(name, "grid")$content$data

is_dataset <- function(name) is.data.frame(get0(name, envir = globalenv(), inherits = FALSE))
