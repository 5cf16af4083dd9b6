# Puts what a request's text gives rise to in order: the code, then the pictures and texts that it made.
#
# Pictures wait as long as the next expression may add to them, and code as long as it has shown nothing.
# Items go out through `send_item(type, message, caption)`; `echo` tells whether the code is among them.
order_output <- function(send_item, echo) {
  waiting_code <- character()
  running_code <- character()
  pages <- read_pages()
  held <- list()
  last_sent <- seconds()

  show_code <- function() {
    if (!length(waiting_code)) return()
    release()
    if (echo) send_item("echo", paste(waiting_code, collapse = "\n"))
    waiting_code <<- character()
  }
  join_code <- function() {
    waiting_code <<- c(waiting_code, running_code)
    running_code <<- character()
  }
  show_pictures <- function() {
    paths <- take_pictures()
    if (!length(paths)) return()
    release()
    show_code()
    for (path in paths) send_item("svg", path)
  }
  # Neighbouring texts of a kind become one item, but a slow expression's first words do not wait for its last.
  hold <- function(type, text) {
    show_code()
    if (!identical(held$type, type)) release()
    # A plot in panels tells of the same in each.
    if (type != "text" && endsWith(text, "\n") && text %in% held$text) return()
    held <<- list(type = type, text = c(held$text, text))
    if (is_slow()) release()
  }
  is_slow <- function() seconds() - last_sent > 0.5
  release <- function() {
    if (!length(held)) return()
    text <- paste(held$text, collapse = "")
    if (grepl("\\S", text)) send_item(held$type, sub("\\s+$", "", text))
    held <<- list()
    last_sent <<- seconds()
  }

  # Shows all that there is so far, except for a picture that is being drawn.
  settle <- function(drawing = FALSE) {
    now <- read_pages()
    if (identical(now, pages)) show_pictures()
    join_code()
    if (!drawing) {
      pages <<- now
      show_pictures()
    }
    text <- take_printed()
    if (nzchar(text)) hold("text", text)
  }

  list(
    begin = function(code) {
      running_code <<- code
      last_sent <<- seconds()
    },
    # The picture of an expression that printed nothing may still grow.
    end = function() {
      if (has_printed()) settle()
      pages <<- read_pages()
      join_code()
      release()
    },
    finish = function() {
      settle()
      show_code()
      release()
    },
    hear = function() if (is_slow() && has_printed()) settle(),
    show_pictures = show_pictures,
    settle = settle,
    say = function(type, text) {
      settle(is_drawing())
      hold(type, text)
    },
    show = function(type, message, caption = NULL) {
      settle()
      show_code()
      release()
      send_item(type, message, caption)
    }
  )
}

seconds <- function() proc.time()[["elapsed"]]
