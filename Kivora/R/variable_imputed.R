# Filling in missing values with the package simputation, also where other variables have gaps.

fill_beside_gaps <- function() {
  home <- asNamespace("simputation")
  # Rows that lack the variable that makes the groups are a group, too.
  whole <- function(groups) lapply(groups, addNA)
  by_group <- list(
    split = function(x, f) split(x, whole(f)),
    unsplit = function(value, f) unsplit(value, whole(f))
  )
  replace_function("impute_rhd", calling_others(home$impute_rhd, by_group), "simputation")
  # Where a row has no value at all, nothing is left to compute with, and it gets the means.
  solve_any <- function(a, b) if (length(a)) solve(a, b) else numeric()
  replace_function("impute_em", calling_others(home$impute_em, list(solve = solve_any)), "simputation")
}
