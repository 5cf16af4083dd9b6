# The way of a run's items to the window. Neighbouring texts of a kind become one item, but the first words of a slow
# expression do not wait for its last. When such an item ends in mid-line, the next text `continues` it.
join_texts <- function(send_item) {
  held <- list()
  # What the last item was, and its last line as long as that has no end.
  open <- list(type = "", line = "")
  last_sent <- seconds()

  is_slow <- function() seconds() - last_sent > 0.5
  release <- function() {
    if (!length(held)) return()
    last_sent <<- seconds()
    type <- held$type
    begun <- if (type == open$type) open$line else ""
    text <- overwrite_lines(paste(c(begun, held$text), collapse = ""))
    held <<- list()
    if (!grepl("\\S", text)) return()
    send_item(type, gsub("\r|\\s+$", "", text), continues = if (grepl("\\S", begun)) TRUE)
    open <<- list(type = type, line = sub("(?s).*\n", "", text, perl = TRUE))
  }

  list(
    add = function(type, text) {
      if (!identical(held$type, type)) release()
      held <<- list(type = type, text = c(held$text, text))
      # A progress bar first empties the line that it draws anew.
      if (is_slow() && !grepl("\r[^\n]* $", text)) release()
    },
    is_slow = is_slow,
    # With nothing to send, the clock starts anew.
    wait = function() if (!length(held)) last_sent <<- seconds(),
    release = release,
    # For anything else than texts.
    send = function(...) {
      release()
      open$type <<- ""
      send_item(...)
    }
  )
}

seconds <- function() proc.time()[["elapsed"]]
