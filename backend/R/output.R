# Puts what a request's text gives rise to in order: the code, then the pictures and texts that it made.
#
# Pictures wait as long as the next expression may add to them, and code as long as it has shown nothing.
# Items go out through `send_item(type, message, ...)`; `echo` tells whether the code is among them.
order_output <- function(send_item, echo) {
  waiting_code <- character()
  running_code <- character()
  pages <- read_pages()
  held <- list()
  # The last line of the text that was sent last, as long as it has no end.
  open_line <- ""
  last_sent <- seconds()
  limit <- output_limit()

  show_code <- function() {
    if (!length(waiting_code)) return()
    release()
    if (echo) send_other("echo", paste(waiting_code, collapse = "\n"))
    waiting_code <<- character()
  }
  join_code <- function() {
    waiting_code <<- c(waiting_code, running_code)
    running_code <<- character()
  }
  send_other <- function(...) {
    open_line <<- ""
    send_item(...)
  }
  show_pictures <- function() {
    fail <- function(problem) send_other("error", paste("A picture could not be saved:", conditionMessage(problem)))
    for (page in take_pages()) {
      # The device would keep all further pages in the memory.
      if (!limit$admit(page$svg)) return(close_pages())
      release()
      show_code()
      tryCatch(
        {
          path <- save_picture(page)
          send_other(tools::file_ext(path), path)
        },
        warning = fail, error = fail
      )
    }
  }
  # Neighbouring texts of a kind become one item, but a slow expression's first words do not wait for its last.
  hold <- function(type, text) {
    show_code()
    if (!identical(held$type, type)) release()
    held <<- list(type = type, text = c(held$text, text))
    # A progress bar first empties the line that it draws anew.
    if (is_slow() && !grepl("\r[^\n]* $", text)) release()
  }
  is_slow <- function() seconds() - last_sent > 0.5
  release <- function() {
    if (!length(held)) return()
    last_sent <<- seconds()
    type <- held$type
    begun <- if (type == "text") open_line else ""
    text <- overwrite_lines(paste(c(begun, held$text), collapse = ""))
    held <<- list()
    if (!grepl("\\S", text)) return()
    send_item(type, gsub("\r|\\s+$", "", text), continues = if (nzchar(begun)) TRUE)
    open_line <<- if (type == "text") sub("(?s).*\n", "", text, perl = TRUE) else ""
  }
  show_rest <- function() for (text in limit$rest()) hold("text", text)

  # Shows all that there is so far, except for a picture that is being drawn.
  settle <- function(drawing = FALSE) {
    now <- read_pages()
    if (identical(now, pages)) show_pictures()
    join_code()
    if (!drawing) {
      pages <<- now
      show_pictures()
    }
    text <- limit$shorten(take_printed())
    if (nzchar(text)) hold("text", text)
  }

  list(
    begin = function(code) {
      running_code <<- code
      limit <<- output_limit()
      last_sent <<- seconds()
    },
    # The picture of an expression that printed nothing may still grow.
    end = function() {
      if (has_printed()) settle()
      pages <<- read_pages()
      join_code()
      show_rest()
      release()
    },
    finish = function() {
      settle()
      show_code()
      show_rest()
      release()
    },
    hear = function() {
      if (!is_slow() || !has_printed()) return()
      settle()
      if (!length(held)) last_sent <<- seconds()
    },
    show_pictures = show_pictures,
    settle = settle,
    say = function(type, text) {
      drawing <- is_drawing()
      settle(drawing)
      # A plot in panels tells of the same in each.
      if (drawing && text %in% held$text) return()
      if (type == "error") show_rest() else text <- limit$shorten(text)
      if (nzchar(text)) hold(type, text)
    },
    show = function(type, message, caption = NULL) {
      settle()
      if (!limit$admit(unlist(message))) return(if (type == "svg") unlink(message))
      show_code()
      release()
      send_other(type, message, caption = caption)
    }
  )
}

seconds <- function() proc.time()[["elapsed"]]
