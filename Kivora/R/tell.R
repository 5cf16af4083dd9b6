window <- new.env(parent = emptyenv())

# Tells the workbench's window something: one message with the given fields.
# A field that the window expects to be a list stays one when wrapped in `I()`.
# In a plain R session nobody listens, and nothing happens.
tell <- function(...) {
  if (!is.null(window$listener)) window$listener(list(...))
  invisible()
}

# What an edit of the grid has changed. The window lists it, and so do reports.
tell_edit <- function(...) {
  text <- paste0(...)
  if (is_report()) cat(text, "\n", sep = "") else tell(type = "text", message = text)
}

# Each run begins with this.
listen <- function(listener) {
  window$listener <- listener
  window$tables <- 0
}
