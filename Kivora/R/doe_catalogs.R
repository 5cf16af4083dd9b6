# What designs there are to choose from. A selection is "all" or the values to look for.

#' Look for a two-level design
#'
#' Lists designs in which each factor has two levels: those with the least aliasing first or, with `MaxC2`, with the
#' most interactions of two factors that are clear of others.
#' @param catalog the designs to look through
#' @param name,nruns,nfactors which names, numbers of runs and numbers of factors to look for, or `"all"`
#' @param res.min the least resolution
#' @param MaxC2 whether clear interactions come first
#' @param show.alias whether to tell which effects each design mixes up
#' @param show how many designs to list
#' @examples
#' KivoDOEBrowseCatalog(nruns = 16, nfactors = 6)
KivoDOEBrowseCatalog <- function(catalog = KivoDOECatalog(), name = "all", nruns = "all", nfactors = "all",
                                 res.min = 3, MaxC2 = FALSE, show.alias = FALSE, show = 5) {
  column <- function(field) vapply(catalog, `[[`, 0, field)
  wanted <- function(values, chosen) if (identical(chosen, "all")) TRUE else values %in% chosen
  fits <- which(wanted(names(catalog), name) & wanted(column("nruns"), nruns) & wanted(column("nfac"), nfactors) &
                  column("res") >= res.min)
  if (MaxC2) fits <- fits[order(-column("nclear.2fis")[fits])]
  if (!length(fits)) return("The catalog has no such design.")
  found <- unclass(catalog)[utils::head(fits, show)]
  words <- t(vapply(found, function(entry) c(entry$WLP, 0, 0)[3:4], numeric(2)))
  table <- data.frame(
    Design = names(found), Runs = vapply(found, `[[`, 0, "nruns"), Factors = vapply(found, `[[`, 0, "nfac"),
    Resolution = as.character(utils::as.roman(vapply(found, `[[`, 0, "res"))),
    Generators = vapply(found, function(entry) toString(generator_texts(design_columns(entry), log2(entry$nruns))), ""),
    `Clear 2fis` = vapply(found, `[[`, 0, "nclear.2fis"), `Words of 3` = words[, 1], `Words of 4` = words[, 2],
    check.names = FALSE, row.names = NULL
  )
  notes <- if (length(fits) > show) sprintf("The first %s of %s designs.", show, length(fits))
  table <- with_note(table, notes)
  if (!show.alias) return(table)
  aliases <- lapply(found, function(entry) {
    chains <- unlist(alias_structure(design_columns(entry)))
    if (length(chains)) toString(chains) else "None up to interactions of two factors."
  })
  c(list(table), setNames(aliases, paste("Aliases in", names(found))))
}

#' Look for an orthogonal array
#'
#' Lists the arrays that have room for some factors, smallest first.
#' @param name the array's name, or `"all"`
#' @param nruns the number of runs, or the least and the most of them, or `"all"`
#' @param nlevels how many levels the factors have: one number for each kind of factor, or `"all"`
#' @param factors how many factors there are of each kind, or `"all"`
#' @param show how many arrays to list
#' @param showmetrics whether to tell how much each array mixes up effects
#' @examples
#' # One factor with 2 levels and three with 3 levels.
#' KivoDOEBrowseArrays(nlevels = c(2, 3), factors = c(1, 3))
KivoDOEBrowseArrays <- function(name = "all", nruns = "all", nlevels = "all", factors = "all", show = 5,
                                showmetrics = FALSE) {
  runs <- if (identical(nruns, "all")) c(4, most_runs) else range(nruns)
  given <- function(chosen) if (!identical(chosen, "all")) chosen
  needed <- if (!is.null(given(nlevels))) rep(nlevels, given(factors) %||% 1)
  columns <- sum(given(factors))
  found <- list()
  for (size in seq(runs[1], min(runs[2], most_runs))) {
    arrays <- arrays_of(size)
    # An array with a single column orders nothing.
    fits <- vapply(arrays, function(array) {
      length(array$levels) >= max(2, columns) && has_room(array, needed)
    }, NA) & (identical(name, "all") | names(arrays) == trimws(name))
    found <- c(found, lapply(arrays[fits], function(array) c(array, runs = size)))
  }
  if (!length(found)) return("No such array is known here.")
  first <- utils::head(found, show)
  table <- data.frame(
    Array = names(first), Runs = vapply(first, `[[`, 0, "runs"),
    Columns = vapply(first, function(array) {
      counts <- table(array$levels)
      paste(counts, "with", names(counts), "levels", collapse = ", ")
    }, ""), row.names = NULL
  )
  if (showmetrics) {
    words <- vapply(first, function(array) generalized_words(build_array(array, array$runs), array$levels), numeric(2))
    table[c("Words of 3", "Words of 4")] <- t(words)
  }
  notes <- if (length(found) > show) sprintf("The first %s of %s arrays.", show, length(found))
  with_note(table, notes)
}
