# Python cells run in one Python session, which lives as long as this one.

python <- new.env(parent = emptyenv())

run_python <- function(text, request, output) {
  output$begin(text)
  if (!start_python()) {
    return(output$say("error", "Python is not installed, or not on the PATH. Install Python 3 to run Python cells."))
  }
  cell <- list(
    text = text, size = pictures$size, folder = plots_folder(), longest = longest_text, last = last_words
  )
  write_all(python$process$get_input_connection(), jsonlite::toJSON(cell, auto_unbox = TRUE))
  repeat {
    line <- next_python_line()
    if (is.null(line)) return(output$say("error", "Python has ended. The next cell starts a new session."))
    item <- jsonlite::fromJSON(line)
    if (item$type == "done") return()
    if (item$type == "svg") output$show("svg", item$message) else output$say(item$type, item$message)
  }
}

next_python_line <- function() {
  tryCatch(allowInterrupts(read_line(python$process)), interrupt = function(interrupt) {
    python$process$interrupt()
    next_python_line()
  })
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
