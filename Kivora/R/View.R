# Shows a data frame of the session in the grid; anything else is printed.
View <- function(x, title) {
  name <- substitute(x)
  shown <- is.data.frame(x) && is.symbol(name) && exists(as.character(name), globalenv(), inherits = FALSE)
  if (shown) KivoLoadRefresh(plain_twin(as.character(name), x)) else print(x)
  invisible(x)
}

# The grid takes plain frames only. Of another one it gets a copy: looking at groups must not dissolve them.
plain_twin <- function(name, table) {
  twin <- paste0(name, "_view")
  settle_dataset(twin, table)
  plain <- get_dataset(twin)
  attr(table, "row.names") <- attr(plain, "row.names")
  if (!identical(plain, table)) return(twin)
  KivocloseDataset(twin)
  name
}
