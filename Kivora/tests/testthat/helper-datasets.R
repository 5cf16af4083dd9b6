# Gives the messages that the window got while the code ran, by their types.
told <- function(code) {
  before <- window$listener
  on.exit(listen(before))
  messages <- list()
  listen(function(message) messages[[length(messages) + 1]] <<- message)
  force(code)
  setNames(messages, vapply(messages, `[[`, "", "type"))
}

# A dataset of the session, gone again after the test.
local_dataset <- function(name, data, frame = parent.frame()) {
  put_dataset(name, data)
  withr::defer(KivocloseDataset(name), frame)
}

# Gives the dataset another frame as code does that has read the old one.
remake <- function(name, data) {
  before <- current(name)
  put_dataset(name, data)
  describe_made(name, setNames(list(before), name))
}

# As a person does who confirms how a text file is written.
open_as <- function(name, file, ..., frame = parent.frame()) {
  withr::defer(KivocloseDataset(name), frame)
  request <- list(file_path = file, datasetName = name, cgid = "group", ...)
  messages <- told(open_file(request))
  found <- messages$csv_options$message[c("csvHeader", "csv_sep", "delim")]
  if (is.null(found)) messages else told(open_file(c(request, found)))
}

current <- function(name) get(name, globalenv())

# A page as the window sees it: a character matrix, its header row included.
page_cells <- function(name, from = 0, to = 1e6) jsonlite::fromJSON(data_page(name, from, to)$df)

shown_columns <- function(name) jsonlite::fromJSON(data_page(name, 0, 0)$cols, simplifyVector = FALSE)
