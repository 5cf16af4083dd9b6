# Plackett-Burman designs: main effects of up to nruns - 1 factors.

#' Make a screening design
#'
#' Plans few runs to find out which of many factors matter, by the method of Plackett and Burman. Columns that no factor
#' takes are called e1, e2 and so on: their effects show how much is chance.
#' @inheritParams KivoDOEFullFactorial
#' @param factor.names a list with the two levels of each factor
#' @param nruns the number of runs: a multiple of 4, and more than there are factors
#' @param nfactors how many columns to make
#' @param n12.taguchi whether 12 runs come in Taguchi's order
#' @param ncenter how many center points to add
#' @param center.distribute in how many places to put them
#' @examples
#' KivoDOEPlackettBurman(list(time = c(5, 10), heat = c(60, 80), salt = c(1, 2), oven = c("old", "new")), nruns = 8)
KivoDOEPlackettBurman <- function(factor.names, nruns = 12, nfactors = nruns - 1, n12.taguchi = FALSE, ncenter = 0,
                                  center.distribute = NULL, replications = 1, repeat.only = FALSE, randomize = TRUE,
                                  seed = NULL) {
  two_levels_each(factor.names)
  if (nruns < 8 || nruns %% 4) stop("The number of runs must be a multiple of 4, and 8 or more.", call. = FALSE)
  if (length(factor.names) >= nruns) {
    stop("There are ", length(factor.names), " factors: use more than ", nruns, " runs.", call. = FALSE)
  }
  spare <- max(nfactors - length(factor.names), 0)
  all <- c(factor.names, setNames(rep(list(c(-1, 1)), spare), paste0("e", seq_len(spare), recycle0 = TRUE)))
  signs <- if (nruns == 12 && n12.taguchi) taguchi_12() else hadamard(nruns)[, -1]
  made <- make_design(
    factor_columns((signs[, seq_along(all)] + 3) / 2, all), "pb", all, ndummies = spare,
    replications = replications, repeat.only = repeat.only, randomize = randomize, seed = seed
  )
  add_center(made, ncenter, center.distribute)
}

# The table of 12 runs as Taguchi orders it.
taguchi_12 <- function() {
  level_rows(
    "11111111111", "11111222222", "11222111222", "12122122112", "12212212121", "12221221211",
    "21221122121", "21212221112", "21122212211", "22211112212", "22121211122", "22112121221"
  ) * 2 - 3
}

# Levels written as one digit each, a row for each text.
level_rows <- function(...) do.call(rbind, lapply(strsplit(c(...), ""), as.numeric))

# A square of signs whose columns are all orthogonal; the first column is 1.
hadamard <- function(n) {
  pair <- matrix(c(1, 1, 1, -1), 2)
  if (n <= 2) return(pair[seq_len(n), seq_len(n), drop = FALSE])
  squares <- square_signs(n - 1)
  if (!is.null(squares)) return(cbind(1, rbind(squares + diag(n - 1), -1)))
  if (n %% 8 == 0) return(hadamard(n / 2) %x% pair)
  squares <- square_signs(n / 2 - 1)
  if (is.null(squares)) stop("No design with ", n, " runs is known here. Use ", n + 4, " runs.", call. = FALSE)
  conference <- rbind(c(0, rep(1, n / 2 - 1)), cbind(1, squares))
  signs <- conference %x% pair + diag(n / 2) %x% matrix(c(1, -1, -1, -1), 2)
  signs * signs[, 1]
}

# For each difference of two elements of the field with q elements, whether it is a square (1) or not (-1).
# NULL unless q is an odd prime or the square of one.
square_signs <- function(q) {
  primes <- prime_factors(q)
  p <- primes[1]
  if (q < 3 || p == 2 || length(unique(primes)) > 1 || length(primes) > 2) return()
  residues <- (seq_len(p - 1)^2) %% p
  sign <- function(x) ifelse(x == 0, 0, ifelse(x %in% residues, 1, -1))
  if (length(primes) == 1) return(outer(seq_len(q), seq_len(q), function(i, j) sign((j - i) %% q)))
  # Elements are a + b w, where w squared is no square below p. One is a square when its norm is.
  none <- setdiff(seq_len(p - 1), residues)[1]
  a <- (seq_len(q) - 1) %% p
  b <- (seq_len(q) - 1) %/% p
  sign((outer(a, a, "-")^2 - none * outer(b, b, "-")^2) %% p)
}
