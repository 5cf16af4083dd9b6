#' Count missing values
#'
#' Tells how many values are missing of each variable, or of each case.
#' @param data a data frame
#' @param order whether those with most missing values come first
#' @param add_cumsum whether to add what the counts sum up to
#' @examples
#' KivoMissingByVariable(airquality)
#' KivoMissingByCase(head(airquality))
KivoMissingByVariable <- function(data, order = FALSE, add_cumsum = FALSE) {
  missing_counts(data.frame(Variable = names(data)), colSums(is.na(data)), nrow(data), order, add_cumsum)
}

#' @rdname KivoMissingByVariable
KivoMissingByCase <- function(data, order = FALSE, add_cumsum = FALSE) {
  missing_counts(data.frame(Case = attr(data, "row.names")), rowSums(is.na(data)), length(data), order, add_cumsum)
}

missing_counts <- function(table, counts, of, order, add_cumsum) {
  table <- cbind(table, Missing = counts, Percent = 100 * counts / of)
  if (order) table <- table[order(-counts), ]
  if (add_cumsum) table$Cumulative <- cumsum(table$Missing)
  `row.names<-`(table, NULL)
}
