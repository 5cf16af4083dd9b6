#' Make a full factorial design
#'
#' Plans a run for every combination of the factors' levels.
#' @param factor.names a list with the levels of each factor
#' @param blocks into how many blocks to split the runs
#' @param replications how often to carry out each run
#' @param repeat.only whether these follow each other at once, as repeated measurements do
#' @param randomize whether the runs come in random order
#' @param seed a number; the same number gives the same order again
#' @examples
#' KivoDOEFullFactorial(list(time = c(5, 10), heat = c(60, 70, 80)), seed = 1)
KivoDOEFullFactorial <- function(factor.names, blocks = 1, replications = 1, repeat.only = FALSE, randomize = TRUE,
                                 seed = NULL) {
  nlevels <- lengths(factor.names)
  if (prod(nlevels) * replications > 1e5) stop("That would be more than 100,000 runs.", call. = FALSE)
  positions <- as.matrix(expand.grid(lapply(nlevels, seq_len)))
  make_design(
    factor_columns(positions, factor.names), "full factorial", factor.names,
    block = if (blocks > 1) factorial_blocks(positions - 1, nlevels, blocks),
    replications = replications, repeat.only = repeat.only, randomize = randomize, seed = seed
  )
}

# A block for each combination of remainders modulo the primes that make up the number of blocks.
factorial_blocks <- function(positions, nlevels, blocks) {
  primes <- prime_factors(blocks)
  parts <- lapply(unique(primes), function(prime) {
    depth <- sum(primes == prime)
    digits <- lapply(seq_along(nlevels), function(i) {
      count <- sum(prime_factors(nlevels[[i]]) == prime)
      vapply(seq_len(count), function(place) (positions[, i] %/% prime^(place - 1)) %% prime, numeric(nrow(positions)))
    })
    factor <- rep(seq_along(nlevels), vapply(digits, NCOL, 0L))
    if (length(factor) < depth) no_blocks(blocks)
    effects <- all_effects(length(factor), prime)
    involved <- apply(effects > 0, 1, function(used) length(unique(factor[used])))
    chosen <- choose_block_effects(effects, effect_cost(involved), depth, prime)
    if (is.infinite(chosen$cost)) no_blocks(blocks)
    block_numbers(do.call(cbind, digits), chosen$effects, prime)
  })
  interaction(parts, drop = TRUE)
}

prime_factors <- function(number) {
  for (prime in seq_len(number)[-1]) {
    if (number %% prime == 0) return(c(prime, prime_factors(number / prime)))
  }
  numeric()
}
