#' Make sure of a fitted model
#'
#' Some functions take numbers for nothing, or for the same, by their size alone; whoever measures in grams gets another
#' answer then than in tons. This makes sure of what they have found.
#' @param model what [nnet::multinom()], [MASS::polr()], [survival::coxph()], [lmerTest::lmer()] or [afex::aov_ez()] has
#'   made
#' @examples
#' in_grams <- transform(mtcars, weight = 453592 * wt)
#' model <- nnet::multinom(gear ~ weight, in_grams, trace = FALSE)
#' KivoRefine(model)
KivoRefine <- function(model) refine(model)

refine <- function(model) UseMethod("refine")
