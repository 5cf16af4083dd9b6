# Leaves out the levels of factors that no row has, which some models would take for groups. Unlike droplevels(), it
# keeps the contrasts of factors that have all their levels.
KivoDropLevels <- function(data) {
  unused <- vapply(data, function(column) is.factor(column) && !all(levels(column) %in% column), NA)
  data[unused] <- lapply(data[unused], droplevels)
  data
}
