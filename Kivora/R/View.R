#' Show a data frame in the grid
#'
#' Takes the place of R's own [utils::View()]. Anything else is printed.
#' @param x what to show
#' @param title not used
#' @examples
#' bikes <- mtcars
#' View(bikes)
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
