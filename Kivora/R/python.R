# Python cells run in one Python session, which lives as long as this one: in the workbench and in knitted reports.

python <- new.env(parent = emptyenv())

# Runs a text, and hands on what comes of it: `receive(type, message)` gets texts, errors and the files of pictures.
# `cell` says what session.py needs to know besides: the size of pictures, the folder for them, and how much text to show.
run_python_cell <- function(text, cell, receive) {
  if (!start_python()) {
    return(receive("error", "Python is not installed, or not on the PATH. Install Python 3 to run Python cells."))
  }
  cell <- jsonlite::toJSON(c(list(text = text), cell), auto_unbox = TRUE)
  write_all(python$process$get_input_connection(), cell)
  repeat {
    line <- next_python_line()
    if (is.null(line)) return(receive("error", "Python has ended. The next cell starts a new session."))
    item <- jsonlite::fromJSON(line)
    if (item$type == "done") return(invisible())
    receive(item$type, item$message)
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
  # On Windows, "python3" may only lead to its shop.
  program <- Sys.which(if (.Platform$OS.type == "windows") c("python", "python3") else c("python3", "python"))
  program <- program[nzchar(program)]
  if (!length(program)) return(FALSE)
  python$process <- start_program(
    program[1], system.file("session.py", package = "Kivora"),
    stdin = "|", stdout = "|", stderr = "", encoding = "UTF-8", env = c("current", MPLBACKEND = "agg", TZ = own_zone())
  )
  TRUE
}

# processx draws a name for each program. The numbers that code draws afterwards must stay the same.
start_program <- function(...) with_seed(1000 * (proc.time()[["elapsed"]] %% 1e6), processx::process$new(...))

write_all <- function(connection, line) {
  rest <- charToRaw(paste0(enc2utf8(line), "\n"))
  while (length(rest)) {
    unsent <- processx::conn_write(connection, rest)
    if (length(unsent) == length(rest)) Sys.sleep(0.002)
    rest <- unsent
  }
}

# The next line that the program writes, or NULL when it has ended.
read_line <- function(program) {
  repeat {
    line <- program$read_output_lines(1)
    if (length(line)) return(line)
    if (!program$is_incomplete_output()) return(NULL)
    program$poll_io(-1)
  }
}
