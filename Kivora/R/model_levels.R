# Leaves out the levels of factors that no row has, which some models would take for groups. Unlike droplevels(), it
# keeps the contrasts of factors that have all their levels, and tells of others, as lm() does.
KivoDropLevels <- function(data) {
  unused <- vapply(data, function(column) is.factor(column) && !all(levels(column) %in% column), NA)
  lost <- names(Filter(function(column) !is.null(attr(column, "contrasts")), data[unused]))
  if (length(lost)) {
    warning("contrasts dropped from factor ", toString(lost), " due to missing levels", call. = FALSE)
  }
  data[unused] <- lapply(data[unused], droplevels)
  data
}
