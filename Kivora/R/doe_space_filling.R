#' Make a Latin hypercube design
#'
#' Plans runs that fill the space between the factors' extremes evenly, as for experiments on a computer.
#' @inheritParams KivoDOEFullFactorial
#' @param factor.names a list with the lowest and the highest value of each factor
#' @param nruns how many runs to make
#' @param type how to spread them: `"optimum"`, `"genetic"`, `"improved"`, `"maximin"` or `"random"`
#' @param digits how many decimals the values have
#' @examples
#' KivoDOELatinHypercube(list(time = c(5, 15), heat = c(60, 80)), nruns = 10, seed = 1)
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
