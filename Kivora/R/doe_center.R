#' Add center points to a design
#'
#' Adds runs in which every factor is halfway between its two levels. They show whether the response is curved, and how
#' much it varies by chance.
#' @param design a two-level design without center points
#' @param ncenter how many to add; in each block, where there are blocks
#' @param distribute in how many places: the end, the beginning, then between
#' @examples
#' design <- KivoDOEFractionalFactorial(list(time = c(5, 10), heat = c(60, 80), salt = c(1, 2)), nruns = 4)
#' KivoDOECenterPoints(design, ncenter = 3)
KivoDOECenterPoints <- function(design, ncenter, distribute = NULL) {
  type <- attr(design, "design.info")$type
  if (!any(type %in% c("pb", "FrF2"))) {
    stop("Design type is: ", type, " - center points cannot be added for a non 2 Level Design or a Design with ",
         "center points already added", call. = FALSE)
  }
  if (ncenter < 1) stop("Say how many center points to add.", call. = FALSE)
  add_center(design, ncenter, distribute)
}

add_center <- function(design, ncenter, distribute = NULL, type = paste0(info$type, ".center")) {
  if (ncenter < 1) return(design)
  info <- design_info(design)
  factors <- info$factor.names
  numbers_only(factors)

  data <- as.data.frame(unclass(design), optional = TRUE)
  data[names(factors)] <- lapply(data[names(factors)], level_numbers)
  group <- data[[info$block.name %||% ""]] %||% rep(1, nrow(data))
  places <- min(ncenter, distribute %||% if (info$randomize) 3 else 1)
  row <- unlist(lapply(split(seq_along(group), group), insert_center, ncenter, places), use.names = FALSE)
  center <- is.na(row)

  result <- data[row, , drop = FALSE]
  for (name in names(factors)) result[[name]][center] <- mean(range(factors[[name]]))
  # All blocks have the same size.
  if (!is.null(info$block.name)) result[[info$block.name]] <- rep(unique(group), each = length(row) / nlevels(group))
  info[c("type", "ncenter")] <- list(type, ncenter)
  as_design(result, info, replace(standard_rows(design)[row], center, 0L))
}

# The rows with NA where a center point goes.
insert_center <- function(rows, ncenter, places) {
  where <- c(1, 0, seq(0, 1, length.out = places)[-c(1, places)])[seq_len(places)]
  at <- round(length(rows) * rep_len(where, ncenter)) + 0.5
  c(rows, rep(NA, ncenter))[order(c(seq_along(rows), at))]
}
