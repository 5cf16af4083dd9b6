# Designs from orthogonal arrays: the effects of many factors, with any numbers of levels, in few runs.

#' Make a design from an orthogonal array
#'
#' Plans few runs for many factors, with any numbers of levels: in any two columns, all pairs of levels come equally
#' often.
#' @inheritParams KivoDOEFullFactorial
#' @param ID the name of the array, such as `"L18.2.1.3.7"`; without it, the smallest one with room for the factors
#' @param nruns how many runs the array has at least
#' @param columns which of its columns the factors get: the first ones (`"order"`), or those that mix main effects up
#'   with interactions least (`"min3"`, `"min34"`)
#' @param min.residual.df how many runs more than needed there are at least, to show how much is chance
#' @examples
#' KivoDOEOrthogonalArray(list(salt = c("no", "yes"), time = c(5, 10, 15), heat = c(60, 70, 80)))
KivoDOEOrthogonalArray <- function(factor.names, ID = NULL, nruns = NULL, columns = "order", min.residual.df = 0,
                                   replications = 1, repeat.only = FALSE, randomize = TRUE, seed = NULL) {
  needed <- lengths(factor.names)
  least <- max(nruns, 1 + sum(needed - 1) + min.residual.df)
  array <- if (is.null(ID)) smallest_array(needed, least) else named_array(ID, needed, least)
  table <- build_array(array, array$runs)
  chosen <- choose_columns_of(table, array$levels, needed, columns)
  make_design(
    factor_columns(table[, chosen, drop = FALSE] + 1, factor.names), "oa", factor.names,
    generating.oa = array$name, selected.columns = chosen,
    replications = replications, repeat.only = repeat.only, randomize = randomize, seed = seed
  )
}

# Arrays with more runs are not looked through.
most_runs <- 100

smallest_array <- function(needed, least) {
  for (runs in seq_len(most_runs)[seq_len(most_runs) >= least]) {
    if (any(runs %% needed)) next
    fits <- Filter(function(array) has_room(array, needed), arrays_of(runs))
    # The more columns there are to choose from, the better.
    columns <- vapply(fits, function(array) sum(array$levels %in% needed), 0)
    if (length(fits)) return(as_found(fits[[which.max(columns)]], runs))
  }
  if (prod(needed) < least || prod(needed) > 1e4) {
    stop("No orthogonal array for these factors is known here. Use fewer levels, or a D-optimal design.", call. = FALSE)
  }
  positions <- as.matrix(expand.grid(lapply(needed, seq_len)))
  as_found(list(levels = unname(needed), table = function() unname(positions) - 1), prod(needed))
}

# L18.2.1.3.7: 18 runs, then pairs of levels and columns.
named_array <- function(ID, needed, least) {
  parts <- suppressWarnings(as.numeric(strsplit(sub("^L", "", trimws(ID)), ".", fixed = TRUE)[[1]]))
  well_formed <- startsWith(trimws(ID), "L") && !anyNA(parts) && length(parts) %% 2 == 1 && length(parts) > 1
  if (!well_formed || parts[1] > most_runs) stop("No array \"", ID, "\" is known here.", call. = FALSE)
  pairs <- matrix(parts[-1], 2)
  fits <- Filter(function(array) has_room(array, rep(pairs[1, ], pairs[2, ])), arrays_of(parts[1]))
  if (!length(fits)) stop("No array \"", ID, "\" is known here.", call. = FALSE)
  if (!has_room(fits[[1]], needed) || parts[1] < least) {
    stop("The array ", ID, " has no room for these factors.", call. = FALSE)
  }
  as_found(fits[[1]], parts[1])
}

as_found <- function(array, runs) c(array, runs = runs, name = array_name(array, runs))

has_room <- function(array, needed) {
  all(vapply(unique(needed), function(level) sum(array$levels == level) >= sum(needed == level), NA))
}

choose_columns_of <- function(table, levels, needed, how) {
  ranks <- stats::ave(seq_along(needed), needed, FUN = seq_along)
  chosen <- mapply(function(level, rank) which(levels == level)[rank], needed, ranks, USE.NAMES = FALSE)
  if (how %in% c("order", "")) return(chosen)
  criteria <- c("min3", "min34", "min3.rela", "min34.rela", "minRPFT", "minRelProjAberr")
  if (!how %in% criteria) {
    stop("The column optimization is one of: order, ", paste(criteria, collapse = ", "), ".", call. = FALSE)
  }
  if (length(needed) < 3) return(chosen)

  # Exchanges one column after the other for a better one, until none is left.
  best <- confusion(table[, chosen], needed, how)
  repeat {
    before <- best
    for (i in seq_along(chosen)) {
      for (other in setdiff(which(levels == needed[i]), chosen)) {
        tried <- replace(chosen, i, other)
        found <- confusion(table[, tried], needed, how)
        if (is_less(found, best)) {
          chosen <- tried
          best <- found
        }
      }
    }
    if (!is_less(best, before)) return(chosen)
  }
}

# How much the interactions of two, then of three factors are mixed up with main effects and among each other. The
# plain criteria count all; "rela" weighs a set of factors by its smallest number of levels, and the last two look at
# the worst sets first.
confusion <- function(table, levels, how) {
  if (how == "min3") return(generalized_words(table, levels)[1])
  if (how == "min34") return(generalized_words(table, levels))
  alike <- levels_alike(table, levels)
  relative <- function(size) {
    utils::combn(length(levels), size, function(set) mean(Reduce(`*`, alike[set])) / (min(levels[set]) - 1))
  }
  three <- relative(3)
  switch(how,
    min3.rela = sum(three),
    min34.rela = c(sum(three), if (length(levels) > 3) sum(relative(4))),
    minRPFT = sort(three, decreasing = TRUE),
    minRelProjAberr = c(max(three), sum(three), sort(three, decreasing = TRUE))
  )
}

# Which runs share a factor's level, scaled so that the mean over all pairs of runs is 0.
levels_alike <- function(table, levels) {
  lapply(seq_along(levels), function(i) levels[i] * outer(table[, i], table[, i], "==") - 1)
}

# The generalized numbers of words of length 3 and 4: the sums over all sets of so many factors.
generalized_words <- function(table, levels) {
  sums <- c(list(1), rep(list(0), 4))
  for (alike in levels_alike(table, levels)) {
    for (size in 5:2) sums[[size]] <- sums[[size]] + sums[[size - 1]] * alike
  }
  vapply(sums[4:5], mean, 0)
}

is_less <- function(a, b) {
  differs <- which(abs(a - b) > 1e-9)[1]
  !is.na(differs) && a[differs] < b[differs]
}
