#' Join texts
#'
#' Works like [paste()], but can leave out missing values. A row without any value stays missing.
#' @param ...,sep,collapse as in [paste()]
#' @param na.rm whether to leave out missing values
#' @examples
#' KivoPaste5(c("Ann", NA), c("Lee", "Ray"), na.rm = TRUE)
KivoPaste5 <- function(..., sep = " ", collapse = NULL, na.rm = FALSE) {
  columns <- lapply(list(...), function(column) cell_texts(column))
  if (!na.rm) return(do.call(paste, c(columns, sep = sep, collapse = collapse)))
  columns <- lapply(columns, rep_len, max(lengths(columns)))
  joined <- do.call(paste, c(columns, sep = sep))
  # Only a few rows, as a rule; this takes much longer than paste().
  gaps <- which(Reduce(`|`, lapply(columns, is.na)))
  joined[gaps] <- Reduce(function(left, right) {
    ifelse(is.na(left), right, ifelse(is.na(right), left, paste(left, right, sep = sep)))
  }, lapply(columns, `[`, gaps))
  if (is.null(collapse)) joined else paste(stats::na.omit(joined), collapse = collapse)
}
