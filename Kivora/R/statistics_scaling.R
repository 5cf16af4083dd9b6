#' Distances, and a map of them
#'
#' `KivoDistances()` tells how far rows or variables are apart, as [dist()] does. `KivoPlaces()` gives the places that
#' [cmdscale()] and others find for such distances.
#' @param data a data frame of numbers; values may be missing
#' @param between `"rows"` or `"variables"`
#' @param ... further arguments of [dist()]
#' @examples
#' distances <- KivoDistances(USArrests, "variables")
#' KivoPlaces(cmdscale(distances, k = 2, eig = TRUE), 2)
KivoDistances <- function(data, between = "rows", ...) {
  rows <- as.matrix(data, rownames.force = TRUE)
  suppressWarnings(mode(rows) <- "numeric")
  rows <- rows[rowSums(!is.na(rows)) > 0, , drop = FALSE]
  if (any(colSums(!is.na(rows)) == 0)) stop("Each variable must hold numbers.", call. = FALSE)
  if (between == "rows" && nrow(rows) > 10000) {
    stop("All rows are compared with each other, which is too much for more than 10,000.", call. = FALSE)
  }
  if (anyNA(rows)) message("Where values are missing, distances are estimated from the others.")
  if (between == "rows" && length(said <- unequal_weight(rows))) message(said)
  stats::dist(if (between == "rows") rows else t(rows), ...)
}

#' @rdname KivoDistances
#' @param scaled what the function for the places gives
#' @param dimensions how many dimensions it was to find
KivoPlaces <- function(scaled, dimensions) {
  if (ncol(scaled$points) < dimensions) {
    stop("These distances do not fill so many dimensions.", call. = FALSE)
  }
  places <- as.data.frame(zapsmall(scaled$points, 12))
  setNames(places, paste0("Dim.", seq_len(dimensions)))
}
