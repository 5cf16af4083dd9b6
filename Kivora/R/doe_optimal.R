#' Make a D-optimal design
#'
#' Chooses, of all possible runs, those that tell most about a model. It fits where no other design does, as when some
#' combinations of levels are impossible.
#' @inheritParams KivoDOEFullFactorial
#' @param nruns how many runs to choose
#' @param data a table of the possible runs; without it, all combinations of the levels
#' @param formula the model. In it, `quad(.)` stands for all main effects, their interactions, and the squares of
#'   numbers
#' @param block.name the name of the column that says to which block a run belongs
#' @param nRepeat how often to search anew for better runs
#' @examples
#' KivoDOEOptimal(8, list(time = c(5, 10, 15), heat = c(60, 70, 80)), formula = ~ quad(.))
KivoDOEOptimal <- function(nruns, factor.names = NULL, data = NULL, formula = ~ ., blocks = 1, block.name = "Blocks",
                           nRepeat = 5, randomize = TRUE, seed = NULL) {
  candidates <- if (is.null(data)) KivoDOEFullFactorial(factor.names, randomize = FALSE) else data
  info <- attr(candidates, "design.info")
  factors <- factor.names %||% info$factor.names %||% lapply(as.list(candidates), function(column) {
    if (is.factor(column)) levels(column) else sort(unique(column))
  })
  candidates <- as.data.frame(unclass(candidates), optional = TRUE)[names(factors)]
  candidates[] <- Map(function(column, levels) {
    if (is.numeric(levels)) level_numbers(column) else factor(column, levels)
  }, candidates, factors)
  candidates <- candidates[stats::complete.cases(candidates), , drop = FALSE]

  model <- stats::model.matrix(spell_out(formula, candidates), center_numbers(candidates))
  if (nruns %% blocks) stop("The number of runs must be a multiple of the number of blocks.", call. = FALSE)
  if (nruns > nrow(candidates)) {
    stop("There are only ", nrow(candidates), " possible runs to choose from.", call. = FALSE)
  }
  block <- rep(seq_len(blocks), each = nruns / blocks)
  between <- if (blocks > 1) stats::model.matrix(~ factor(block))[, -1, drop = FALSE] else matrix(0, nruns, 0)
  if (nruns < ncol(model) + ncol(between)) {
    stop("The model has ", ncol(model) + ncol(between), " coefficients: use at least as many runs.", call. = FALSE)
  }
  tries <- with_seed(seed, lapply(seq_len(nRepeat), function(try) exchange_runs(model, between)))
  best <- tries[[which.max(vapply(tries, `[[`, 0, "information"))]]
  if (!is.finite(best$information)) stop("These runs can't estimate the model.", call. = FALSE)
  rows <- best$rows[order(block, best$rows)]
  make_design(
    candidates[rows, , drop = FALSE], paste0("Dopt", if (blocks > 1) ".blocked"), factors,
    formula = deparse1(formula), optimality.criteria = list(D = exp(best$information / ncol(model)) / nruns),
    block = if (blocks > 1) block, block.name = block.name, randomize = randomize, seed = seed
  )
}

# Fedorov's exchange: swaps the run and the candidate that add most information, until nothing does.
exchange_runs <- function(model, between) {
  runs <- nrow(between)
  rows <- sample.int(nrow(model), runs)
  with_blocks <- function(rows) cbind(model[rows, , drop = FALSE], between)
  # A little of everything lets a start that can't estimate the model find its way.
  ridge <- diag(1e-6, ncol(model) + ncol(between))
  for (step in seq_len(100 * runs)) {
    inverse <- solve(crossprod(with_blocks(rows)) + ridge)
    gains <- vapply(seq_len(runs), function(run) {
      old <- c(model[rows[run], ], between[run, ])
      new <- cbind(model, matrix(between[run, ], nrow(model), ncol(between), byrow = TRUE))
      spread <- rowSums((new %*% inverse) * new)
      shared <- drop(new %*% inverse %*% old)
      of_old <- sum(old * (inverse %*% old))
      gain <- (1 + spread) * (1 - of_old) + shared^2
      gain[rows] <- 0
      c(max(gain), which.max(gain))
    }, numeric(2))
    run <- which.max(gains[1, ])
    if (gains[1, run] < 1 + 1e-6) break
    rows[run] <- gains[2, run]
  }
  if (ncol(between)) rows <- exchange_blocks(rows, function(rows) information(with_blocks(rows)))
  list(rows = rows, information = information(with_blocks(rows)))
}

information <- function(model) {
  found <- determinant(crossprod(model))
  if (found$sign > 0) as.numeric(found$modulus) else -Inf
}

# Runs that were chosen can still trade places.
exchange_blocks <- function(rows, rate) {
  best <- rate(rows)
  pairs <- utils::combn(length(rows), 2)
  repeat {
    before <- best
    for (i in seq_len(ncol(pairs))) {
      traded <- replace(rows, pairs[, i], rows[rev(pairs[, i])])
      found <- rate(traded)
      if (found > best + 1e-9) {
        rows <- traded
        best <- found
      }
    }
    if (best == before) return(rows)
  }
}

# Squares and products are told apart best around zero.
center_numbers <- function(data) {
  data[] <- lapply(data, function(column) {
    if (is.numeric(column)) (column - mean(range(column))) / (diff(range(column)) / 2) else column
  })
  data
}

# Writes quad(.) out, as in ~ (a + b)^2 + I(a^2) + I(b^2).
spell_out <- function(formula, data) {
  quad <- function(names) {
    squares <- names[vapply(data[names], function(column) is.numeric(column) && length(unique(column)) > 2, NA)]
    str2lang(paste(c(
      paste0("(", paste0("`", names, "`", collapse = " + "), ")^2"), sprintf("I(`%s`^2)", squares)
    ), collapse = " + "))
  }
  expand <- function(part) {
    if (!is.call(part)) return(part)
    if (identical(part[[1]], quote(quad))) {
      names <- vapply(as.list(part)[-1], deparse1, "")
      return(quad(if (identical(names, ".")) names(data) else names))
    }
    part[-1] <- lapply(part[-1], expand)
    part
  }
  formula[[length(formula)]] <- expand(formula[[length(formula)]])
  formula
}
