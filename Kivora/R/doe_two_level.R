# Regular fractions of two-level designs. The columns of such a design have numbers: 1, 2, 4 and 8 are the basic factors
# A, B, C and D, and a sum is their interaction. A design is known by the numbers of its further factors: in 8 runs, 7
# makes the fourth factor D = ABC.

#' Make a fractional factorial design
#'
#' Plans a part of all combinations, for factors with two levels each. Of all designs that fit, it takes the one that
#' mixes up effects least.
#' @inheritParams KivoDOEFullFactorial
#' @inheritParams KivoDOEPlackettBurman
#' @param nruns the number of runs, a power of 2; without it, as few as the resolution allows
#' @param resolution 3 keeps main effects apart from each other, 4 also from interactions of two factors, 5 these too
#' @param MaxC2 whether to take the design with the most interactions of two factors that are clear of others
#' @param design the name of a design, as [KivoDOEBrowseCatalog()] shows it
#' @param catalog the designs to choose from
#' @param alias.block.2fis whether blocks may be mixed up with interactions of two factors
#' @examples
#' KivoDOEFractionalFactorial(list(time = c(5, 10), heat = c(60, 80), salt = c(1, 2), oven = c("old", "new")), nruns = 8)
KivoDOEFractionalFactorial <- function(factor.names, nruns = NULL, resolution = 3, MaxC2 = FALSE, design = NULL,
                                       catalog = KivoDOECatalog(), blocks = 1, alias.block.2fis = FALSE, ncenter = 0,
                                       center.distribute = NULL, replications = 1, repeat.only = FALSE,
                                       randomize = TRUE, seed = NULL) {
  two_levels_each(factor.names)
  if (length(factor.names) < 2) stop("This design needs two factors or more.", call. = FALSE)
  entry <- choose_regular_design(catalog, length(factor.names), nruns, resolution, MaxC2, design)
  columns <- design_columns(entry)
  basic <- log2(entry$nruns)
  bits <- column_bits(seq_len(entry$nruns) - 1, basic)
  positions <- (bits %*% t(column_bits(columns, basic))) %% 2 + 1
  # Signs multiply where bits add up: the product of an even number of low levels is high.
  flipped <- rowSums(column_bits(columns, basic)) %% 2 == 0
  positions[, flipped] <- 3 - positions[, flipped]

  full <- length(columns) == basic
  made <- make_design(
    factor_columns(positions, factor.names),
    paste0(if (full) "full factorial" else "FrF2", if (blocks > 1) ".blocked"), factor.names,
    catlg.name = if (!full) "KivoDOECatalog()", catlg.entry = if (!full) structure(list(entry), names = entry$name),
    generators = generator_texts(columns, basic),
    aliased = c(list(legend = paste(factor_letters[seq_along(columns)], names(factor.names), sep = "=")),
                alias_structure(columns)),
    block = if (blocks > 1) regular_blocks(columns, bits, blocks, alias.block.2fis),
    replications = replications, repeat.only = repeat.only, randomize = randomize, seed = seed
  )
  add_center(made, ncenter, center.distribute)
}

#' Known two-level designs
#'
#' Gives the designs with the least aliasing for their size. [KivoDOEBrowseCatalog()] shows them as a table.
#' @examples
#' length(KivoDOECatalog())
# A list of class "catlg": `gen` are the numbers of their further factors, `res` is the resolution, `WLP` counts the words
# of each length, `nclear.2fis` the clear interactions.
KivoDOECatalog <- function() {
  known <- utils::read.csv(system.file("two_level_designs.csv", package = "Kivora"))
  entries <- Map(function(runs, factors, rank, generators) {
    entry <- list(nruns = runs, nfac = factors, gen = as.integer(strsplit(generators, " ")[[1]]))
    columns <- design_columns(entry)
    words <- word_lengths(columns, log2(runs))
    c(entry, list(res = which(words > 0)[1], WLP = words, nclear.2fis = clear_interactions(columns)))
  }, known$runs, known$factors, known$rank, as.character(known$generators))
  names(entries) <- sprintf("%d-%d.%d", known$factors, known$factors - log2(known$runs), known$rank)
  structure(entries, class = c("catlg", "list"))
}

design_columns <- function(entry) c(2^(seq_len(log2(entry$nruns)) - 1), entry$gen)

column_bits <- function(columns, basic) outer(columns, 2^(seq_len(basic) - 1), function(x, y) (x %/% y) %% 2)

# Counts the interactions that are the same in all runs, by their number of factors.
word_lengths <- function(columns, basic) {
  n <- length(columns)
  longest <- min(n, 8)
  runs <- column_bits(seq_len(2^basic) - 1, basic)
  high <- rowSums((runs %*% t(column_bits(columns, basic))) %% 2)
  # The MacWilliams identity, with Krawtchouk polynomials.
  before <- rep(1, length(high))
  now <- n - 2 * high
  words <- mean(now)
  for (size in seq_len(longest - 1)) {
    following <- ((n - 2 * high) * now - (n - size + 1) * before) / (size + 1)
    before <- now
    now <- following
    words <- c(words, mean(now))
  }
  round(words)
}

pair_columns <- function(columns) {
  pairs <- utils::combn(length(columns), 2)
  bitwXor(columns[pairs[1, ]], columns[pairs[2, ]])
}

clear_interactions <- function(columns) {
  pairs <- pair_columns(columns)
  sum(!pairs %in% c(columns, pairs[duplicated(pairs)]))
}

choose_regular_design <- function(catalog, factors, nruns = NULL, resolution = 3, most_clear = FALSE, name = NULL) {
  if (!is.null(name)) {
    if (is.null(catalog[[name]])) stop("The catalog has no design called \"", name, "\".", call. = FALSE)
    if (catalog[[name]]$nfac != factors) {
      stop("The design ", name, " is for ", catalog[[name]]$nfac, " factors, not for ", factors, ".", call. = FALSE)
    }
    return(c(catalog[[name]], name = name))
  }
  if (!is.null(nruns) && (nruns < 4 || log2(nruns) %% 1)) {
    stop("The number of runs must be a power of 2, such as 8 or 16.", call. = FALSE)
  }
  names <- names(catalog)
  fits <- vapply(catalog, function(entry) entry$nfac == factors && (is.null(nruns) || entry$nruns == nruns), NA)
  if (is.null(nruns) || most_clear) fits <- fits & vapply(catalog, `[[`, 0, "res") >= resolution
  if (!any(fits)) {
    # All combinations of the levels: no effect is mixed up with another.
    if (is.null(nruns) || nruns == 2^factors) return(list(nruns = 2^factors, nfac = factors, gen = numeric()))
    stop("There is no design for ", factors, " factors in ", nruns, " runs. ",
         if (nruns > 2^factors) "Use fewer runs, and replications." else "Use more runs.", call. = FALSE)
  }
  sizes <- vapply(catalog[fits], `[[`, 0, "nruns")
  smallest <- which(fits)[sizes == min(sizes)]
  clear <- vapply(catalog[smallest], `[[`, 0, "nclear.2fis")
  chosen <- smallest[if (most_clear) which.max(clear) else 1]
  c(catalog[[chosen]], name = names[chosen])
}

# How the factors are called in short: there is no I, which stands for the mean.
factor_letters <- c(LETTERS[-9], letters[-9])

generator_texts <- function(columns, basic) {
  bits <- column_bits(columns[-seq_len(basic)], basic)
  words <- apply(bits > 0, 1, function(used) paste(factor_letters[which(used)], collapse = ""))
  paste0(factor_letters[-seq_len(basic)][seq_along(words)], "=", words, recycle0 = TRUE)
}

# What is mixed up with what, up to interactions of two factors.
alias_structure <- function(columns) {
  names <- factor_letters[seq_along(columns)]
  effects <- c(names, utils::combn(names, 2, paste, collapse = ""))
  numbers <- c(columns, pair_columns(columns))
  chains <- split(effects, factor(numbers, unique(numbers)))
  texts <- vapply(chains[lengths(chains) > 1], paste, "", collapse = "=")
  main <- sub("=.*", "", texts) %in% names
  list(main = unname(texts[main]), fi2 = unname(texts[!main]))
}

regular_blocks <- function(columns, runs, blocks, alias.block.2fis) {
  if (log2(blocks) %% 1) stop("The number of blocks must be a power of 2.", call. = FALSE)
  basic <- ncol(runs)
  effects <- all_effects(basic, 2)
  numbers <- seq_len(nrow(effects))
  pairs <- pair_columns(columns)
  triples <- outer(columns, pairs, bitwXor)
  costs <- ifelse(numbers %in% columns, Inf, 100 * tabulate(pairs, max(numbers)) + tabulate(triples, max(numbers)) / 3)
  chosen <- choose_block_effects(effects, costs, log2(blocks), 2)
  if (is.infinite(chosen$cost)) no_blocks(blocks)
  spoiled <- intersect(pairs, span_numbers(chosen$effects))
  if (length(spoiled) && !alias.block.2fis) {
    stop(blocks, " blocks can't be told apart from all interactions of two factors. ",
         "Use more runs or fewer blocks, or allow it.", call. = FALSE)
  }
  block_numbers(runs, chosen$effects, 2)
}

span_numbers <- function(effects) {
  numbers <- drop(effects %*% 2^(seq_len(ncol(effects)) - 1))
  Reduce(function(span, number) c(span, bitwXor(span, number)), numbers, 0)
}
