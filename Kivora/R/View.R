# Shows a data frame of the session in the grid; anything else is printed.
View <- function(x, title) {
  name <- substitute(x)
  shown <- is.data.frame(x) && is.symbol(name) && exists(as.character(name), globalenv(), inherits = FALSE)
  if (shown) KivoLoadRefresh(as.character(name)) else print(x)
  invisible(x)
}
