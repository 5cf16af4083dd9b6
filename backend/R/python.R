# Python cells run in one Python session, which lives as long as this one.

python <- new.env(parent = emptyenv())

run_python <- function(text, request, output) {
  output$begin(text)
  if (!start_python()) {
    return(output$say("error", "Python is not installed, or not on the PATH. Install Python 3 to run Python cells."))
  }
  cell <- list(
    text = text, width = request$plotWidth, height = request$plotHeight, folder = plots_folder()
  )
  write_all(python$process$get_input_connection(), jsonlite::toJSON(cell, auto_unbox = TRUE))
  while (!is.null(item <- read_python()) && item$type != "done") {
    if (item$type == "svg") output$show("svg", item$message) else output$say(item$type, item$message)
  }
  if (is.null(item)) output$say("error", "Python has ended. The next cell starts a new session.")
}

start_python <- function() {
  if (!is.null(python$process) && python$process$is_alive()) return(TRUE)
  program <- Sys.which(c("python3", "python"))
  program <- program[nzchar(program)]
  if (!length(program)) return(FALSE)
  python$process <- processx::process$new(
    program[1], file.path(folder, "session.py"),
    stdin = "|", stdout = "|", stderr = "", encoding = "UTF-8", env = c("current", MPLBACKEND = "agg")
  )
  TRUE
}

# The next item, or NULL when Python has ended.
read_python <- function() {
  repeat {
    line <- python$process$read_output_lines(1)
    if (length(line)) return(jsonlite::fromJSON(line))
    if (!python$process$is_incomplete_output()) return(NULL)
    python$process$poll_io(-1)
  }
}
