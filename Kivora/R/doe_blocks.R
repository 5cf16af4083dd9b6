# Blocks take runs apart by effects that nobody asks about: interactions of as many factors as possible.
#
# Runs and effects are rows of digits modulo a prime. The effects are all there are, in the order of their digits.

# Chooses `depth` effects, none made of the others, so that they cost least together with all their combinations.
choose_block_effects <- function(effects, costs, depth, prime) {
  number <- function(vectors) drop(vectors %*% prime^(seq_len(ncol(effects)) - 1))
  cost <- function(span) sum(c(0, costs)[number(span) + 1])
  extend <- function(span, effect) {
    do.call(rbind, lapply(seq_len(prime) - 1, function(times) {
      (span + rep(times * effects[effect, ], each = nrow(span))) %% prime
    }))
  }

  best <- list(cost = Inf)
  for (first in utils::head(order(costs), 40)) {
    chosen <- first
    span <- extend(0 * effects[1, , drop = FALSE], first)
    while (length(chosen) < depth) {
      free <- setdiff(which(is.finite(costs)), number(span))
      if (!length(free)) break
      totals <- vapply(free, function(effect) cost(extend(span, effect)), 0)
      chosen <- c(chosen, free[which.min(totals)])
      span <- extend(span, free[which.min(totals)])
    }
    if (length(chosen) == depth && cost(span) < best$cost) {
      best <- list(cost = cost(span), effects = effects[chosen, , drop = FALSE])
    }
  }
  best
}

# An effect costs the less the more factors it involves; a main effect is never given up.
effect_cost <- function(factors) ifelse(factors < 2, Inf, 100^(3 - factors))

all_effects <- function(digits, prime) {
  as.matrix(expand.grid(rep(list(seq_len(prime) - 1), digits)))[-1, , drop = FALSE]
}

block_numbers <- function(runs, effects, prime) {
  drop((runs %*% t(effects)) %% prime %*% prime^(seq_len(nrow(effects)) - 1))
}

no_blocks <- function(blocks) {
  stop("These runs can't be split into ", blocks, " blocks without losing the effect of a factor. ",
       "Try another number of blocks.", call. = FALSE)
}
