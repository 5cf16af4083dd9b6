# How groups become the codes of a statistics package.

# Statistics packages keep groups as codes with labels. Those that the file had are used again, as far as the format
# can hold codes of such a type.
with_codes <- function(column, types) {
  codes <- codes_of(column)
  if (!typeof(codes) %in% types) codes <- NULL
  # There, no label ends with a blank, and an empty text is a missing value.
  if (is.factor(column)) {
    levels(column) <- sub(" +$", "", levels(column))
    levels(column)[levels(column) == ""] <- NA
  }
  coded <- column
  new <- NULL
  if (is.logical(column)) {
    if (!all(c("FALSE", "TRUE") %in% names(codes))) codes <- c("FALSE" = 0L, "TRUE" = 1L)
    coded <- haven::labelled(unname(codes[as.character(column)]), codes)
  } else if (is.factor(column)) {
    # Stata has labels for whole numbers only, and sorts them.
    is_stata <- !"character" %in% types
    if (is_stata) codes <- codes[is.na(codes) | codes %% 1 == 0]
    new <- setdiff(levels(column), names(codes))
    codes <- add_codes(codes, column)
    # In this order the groups come back.
    if (!is_stata) codes <- codes[order(match(names(codes), levels(column)))]
    # A factor without levels has no values either.
    coded <- if (length(codes)) haven::labelled(unname(codes[levels(column)])[column], codes) else as.numeric(column)
  } else if (length(codes) && typeof(codes) == typeof(column) && !is.object(column)) {
    coded <- haven::labelled(column, codes)
  }
  # New codes may be wider than the old ones.
  coded <- with_traits(coded, column, if (length(new)) "label" else column_traits)
  attr(coded, "measure") <- attr(column, "measure", exact = TRUE) %||% measure(column)
  coded
}
