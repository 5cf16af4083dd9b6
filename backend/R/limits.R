# How much one expression may show: a loop that never ends must fill neither the window nor the disk.

longest_text <- 300000
last_words <- 5000
most_items <- 1000

output_limit <- function() {
  written <- 0
  ending <- ""
  items <- 0
  told <- FALSE
  list(
    # The part of a text that there is room for. The end of what comes too late is kept, as it tells what the code
    # came to.
    shorten = function(text) {
      room <- max(0, longest_text - written)
      written <<- written + nchar(text)
      if (written <= longest_text) return(text)
      shown <- sub("\n[^\n]*$", "\n", substring(text, 1, room))
      ending <<- paste0(ending, substring(text, nchar(shown) + 1))
      ending <<- substring(ending, nchar(ending) - last_words + 1)
      shown
    },
    # Whether there is room for one more picture or table. One of a megabyte counts twice.
    admit = function(item) {
      items <<- items + 1 + sum(nchar(item, "bytes")) / 1e6
      items <= most_items
    },
    # What to say of all that was left out since the last call.
    rest = function() {
      text <- if (nzchar(ending)) paste0("\n... (too long to show as a whole; it ends so:)", sub("[^\n]*", "", ending))
      if (items > most_items && !told) {
        text <- c(text, "\n... (too many pictures and tables; the others are left out)\n")
        told <<- TRUE
      }
      ending <<- ""
      text
    }
  )
}
