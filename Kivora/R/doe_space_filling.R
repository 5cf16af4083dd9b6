# Latin hypercubes: runs that fill the space of many-valued factors evenly, as for experiments on a computer.
KivoDOELatinHypercube <- function(factor.names, nruns = 20, type = "optimum", digits = 2, randomize = TRUE,
                                  seed = NULL) {
  numbers_only(factor.names)
  count <- length(factor.names)
  makers <- list(
    optimum = lhs::optimumLHS, genetic = lhs::geneticLHS, improved = lhs::improvedLHS, maximin = lhs::maximinLHS,
    random = lhs::randomLHS
  )
  if (is.null(makers[[type]])) {
    stop("The type is one of: ", paste(names(makers), collapse = ", "), ".", call. = FALSE)
  }
  unit <- with_seed(seed, makers[[type]](nruns, count))
  columns <- Map(function(values, levels) round(min(levels) + values * diff(range(levels)), digits),
                 as.data.frame(unit), factor.names)
  make_design(
    as.data.frame(setNames(columns, names(factor.names)), optional = TRUE), "lhs",
    lapply(factor.names, range), subtype = type, digits = digits, quantitative = rep(TRUE, count),
    coding = codings(factor.names), randomize = randomize, seed = seed
  )
}
