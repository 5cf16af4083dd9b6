# The codes behind the values of a column, by their labels: its trait "codes". Files bring them. Whatever becomes of the column,
#   - an answer has its code, whoever gives it now,
#   - a group that is called otherwise keeps its code,
#   - a number is its own.

# Levels that R code has renamed in their places are known by these.
codes_of <- function(column) {
  codes <- attr(column, "codes", exact = TRUE)
  groups <- names(codes)[names(codes) %in% levels(column) | !are_reasons(codes, column)]
  if (!is.factor(column) || length(groups) != nlevels(column)) return(codes)
  changed <- levels(column)[levels(column) != groups]
  if (any(changed %in% groups)) codes else rename_codes(codes, groups, levels(column))
}

# Which of a column's codes name reasons for missing values, not groups.
are_reasons <- function(codes, column) is.na(codes) | is_declared(codes, attr(column, "missing", exact = TRUE))

# The codes of all that can be typed into a factor: its levels, and the reasons for missing values that SPSS has.
typed_codes <- function(factor) {
  codes <- codes_of(factor)
  if (!length(codes)) return()
  codes[names(codes) %in% levels(factor) | is_declared(codes, attr(factor, "missing", exact = TRUE))]
}

# The factor with these codes. Where a new level would be taken for one of them that was renamed, it gets one of its own.
with_codes_by_name <- function(factor, codes) {
  factor <- structure(factor, codes = codes)
  if (identical(codes_of(factor), codes)) factor else structure(factor, codes = add_codes(codes, factor))
}

# The codes once the groups `old` are called `new`, but for those that are still to be added.
rename_codes <- function(codes, old, new) {
  is_new <- !new %in% c(old, names(codes), "", NA) & is.na(as_numbers(new))
  heirs <- which(is_new & old %in% names(codes) & !old %in% new)
  heirs <- heirs[!duplicated(new[heirs])]
  names(codes)[match(old[heirs], names(codes))] <- new[heirs]
  left <- codes[!names(codes) %in% setdiff(old, new)]
  if (length(left)) left
}

# The codes, with those of the factor's levels that have none yet.
add_codes <- function(codes, factor) {
  new <- setdiff(levels(factor), names(codes))
  c(codes, setNames(if (is.character(codes)) new else new_codes(new, codes, attr(factor, "missing", exact = TRUE)), new))
}

# Groups that are called by numbers, such as wards, have these for codes. What stands for missing values is none.
new_codes <- function(levels, taken, missing) {
  is_free <- function(codes) !codes %in% taken & !is_declared(codes, missing)
  codes <- as_numbers(levels)
  is_own <- !is.na(codes) & cell_texts(codes) == levels & codes %% 1 == 0 & abs(codes) < 1e9 & is_free(codes)
  taken <- c(taken, codes[is_own])
  groups <- c(0, taken[!is.na(taken) & !is_declared(taken, missing)])
  steps <- seq_len(length(levels) + length(taken) + 3)
  next_ones <- c(max(groups) + steps, min(groups) - steps)
  codes[!is_own] <- next_ones[is_free(next_ones)][seq_len(sum(!is_own))]
  # They take half the room in files of Stata.
  if (all(abs(codes) < 2^31)) as.integer(codes) else codes
}

# The texts of values, as far as they are codes those that they stand for.
label_codes <- function(values, codes) {
  places <- match(values, codes)
  ifelse(is.na(places), cell_texts(values), names(codes)[places])
}

# The other way round: codes as texts, where texts are labels.
codes_behind <- function(texts, codes) {
  places <- match(texts, names(codes))
  ifelse(is.na(places), texts, cell_texts(unname(codes))[places])
}

# What the codes of a column are about, where it is to be converted: texts in the place of TRUE and FALSE, and numbers in that
# of texts which a scale has become with only some of its labels.
coded_values <- function(column) {
  codes <- attr(column, "codes", exact = TRUE)
  if (is.logical(column) && is.numeric(codes)) return(structure(cell_texts(column), codes = codes))
  is_scale <- is.character(column) && is.numeric(codes) && hold_numbers(column) && !any(column %in% names(codes))
  if (is_scale) structure(as_numbers(column), codes = codes) else column
}

# Numbers with the labels that say more than these.
as_scale <- function(numbers, codes) {
  labels <- codes[!(names(codes) == cell_texts(unname(codes))) %in% TRUE]
  structure(numbers, codes = if (length(labels)) labels)
}
