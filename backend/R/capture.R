# What the session prints, in the order in which it was printed, whoever printed it.

capture <- new.env(parent = emptyenv())

# Points R's own output and error streams at a new file; gives what was R's standard output.
divert_output <- function() {
  capture$file <- tempfile("printed", tempdir(check = TRUE))
  capture$taken <- 0
  capture$target <- processx::conn_create_file(capture$file, write = TRUE)
  output <- processx::conn_set_stdout(capture$target, drop = FALSE)
  processx::conn_set_stderr(capture$target, drop = FALSE)
  # A browser that the session starts lives on; holding the line open, it would hide the session's end.
  processx::conn_disable_inheritance()
  output
}

longest_text <- 300000

has_printed <- function() {
  flush(stdout())
  # The user's code may have emptied the temporary folder.
  if (!file.exists(capture$file)) divert_output()
  # Code that opens "/dev/stdout" empties the file.
  if (file.size(capture$file) < capture$taken) capture$taken <- 0
  file.size(capture$file) > capture$taken
}

# The text printed since the last call.
take_printed <- function() {
  if (!has_printed()) return("")
  new <- file.size(capture$file) - capture$taken
  printed <- file(capture$file, "rb")
  on.exit(close(printed))
  seek(printed, capture$taken)
  text <- as_seen(readBin(printed, "raw", min(new, longest_text)))
  capture$taken <- capture$taken + new
  if (new <= longest_text) return(text)
  paste0(sub("\n[^\n]*$", "\n", text), "... (the rest is left out; the text has ", count(new), " characters)\n")
}

# Text as a terminal would leave it: a progress bar shows its last state only.
as_seen <- function(bytes) {
  text <- iconv(rawToChar(bytes[bytes != 0]), "UTF-8", "UTF-8", sub = "byte")
  text <- gsub("\r+\n", "\n", text)
  gsub("[^\n]*\r(?=[^\n])", "", text, perl = TRUE)
}
