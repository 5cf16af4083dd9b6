# Effects of factors with two levels, from a design with a response or from a linear model of one. An effect is how much
# the response changes from the low to the high level.

# The factors as signs, and the response. Center points are left out, and so is what has other levels, such as blocks.
two_level_runs <- function(object, response = NULL) {
  if (inherits(object, "lm")) {
    frame <- stats::model.frame(object)
    y <- stats::model.response(frame)
    variables <- frame[intersect(all.vars(stats::delete.response(stats::terms(object))), names(frame))]
  } else {
    info <- design_info(object)
    response <- response %||% info$response.names[1]
    if (is.null(response)) stop("The design has no response yet.", call. = FALSE)
    y <- object[[response]]
    variables <- as.data.frame(unclass(object), optional = TRUE)[names(info$factor.names)]
  }
  variables <- Filter(function(column) is.numeric(column) || length(unique(column)) == 2, variables)
  signs <- vapply(variables, function(column) {
    numbers <- if (is.numeric(column)) column else as.numeric(factor(column))
    2 * (numbers - min(numbers)) / diff(range(numbers)) - 1
  }, numeric(length(y)))
  between <- rowSums(abs(signs) != 1) > 0
  if (!length(variables) || all(between) || any(abs(signs[between, ]) > 1e-9)) {
    stop("This is for factors with two levels each.", call. = FALSE)
  }
  used <- !between & !is.na(y)
  levels <- lapply(variables, function(column) as.character(sort(unique(column[!between]))))
  list(signs = signs[used, , drop = FALSE], y = y[used], levels = levels, used = used)
}

# The product of signs for each set of factors, given as rows of a 0-1 matrix.
interaction_signs <- function(signs, sets) {
  columns <- apply(sets > 0, 1, function(used) apply(signs[, used, drop = FALSE], 1, prod), simplify = FALSE)
  do.call(cbind, columns)
}

set_names <- function(sets, names, sign = ":") {
  unname(apply(sets > 0, 1, function(used) paste(names[used], collapse = sign)))
}

letter_names <- function(sets) set_names(sets, factor_letters[seq_len(ncol(sets))], "")

model_sets <- function(model, names) {
  factors <- attr(stats::terms(model), "factors")[-1, , drop = FALSE] > 0
  others <- !rownames(factors) %in% names
  t(factors[names, colSums(factors[others, , drop = FALSE]) == 0, drop = FALSE]) * 1
}

# As many effects as the runs can tell apart, main effects first.
design_sets <- function(signs) {
  count <- ncol(signs)
  sets <- matrix(0, 0, count)
  for (size in seq_len(count)) {
    sets <- rbind(sets, t(utils::combn(count, size, function(set) as.numeric(seq_len(count) %in% set))))
    fit <- qr(cbind(1, interaction_signs(signs, sets)))
    sets <- sets[sort(setdiff(fit$pivot[seq_len(fit$rank)], 1)) - 1, , drop = FALSE]
    if (fit$rank == nrow(unique(signs))) break
  }
  sets
}

KivoDOEEffects <- function(object, response = NULL, code = FALSE) {
  runs <- two_level_runs(object, response)
  names <- colnames(runs$signs)
  sets <- if (inherits(object, "lm")) model_sets(object, names) else design_sets(runs$signs)
  fit <- stats::lm.fit(cbind(1, interaction_signs(runs$signs, sets)), runs$y)
  effects <- 2 * fit$coefficients[-1]
  names(effects) <- if (code) letter_names(sets) else set_names(sets, names)
  effects[!is.na(effects)]
}

# Sets of effects in the model that are the same in all runs.
KivoDOEAliases <- function(model, code = FALSE) {
  signs <- two_level_runs(model)$signs
  sets <- model_sets(model, colnames(signs))
  columns <- interaction_signs(signs, sets)
  names <- if (code) letter_names(sets) else set_names(sets, colnames(signs))
  same <- crossprod(columns) / nrow(columns)
  first <- apply(abs(same) > 1 - 1e-9, 2, function(alike) which(alike)[1])
  chains <- vapply(split(seq_along(names), first), function(members) {
    minus <- ifelse(same[members[1], members] < 0, "-", "")
    if (length(members) > 1) paste0(minus, names[members], collapse = " = ") else ""
  }, "")
  chains <- unname(chains[nzchar(chains)])
  if (!length(chains)) return("No effects of the model are aliased with each other.")
  c(chains, if (code) paste(factor_letters[seq_len(ncol(signs))], "is", colnames(signs)))
}

# The means that the model gives for each combination of levels of some factors.
level_means <- function(model, names, modeled = TRUE) {
  runs <- two_level_runs(model)
  values <- if (modeled) model$fitted.values[runs$used] else runs$y
  groups <- lapply(names, function(name) factor(runs$signs[, name], c(-1, 1), runs$levels[[name]]))
  means <- tapply(values, setNames(groups, names), mean)
  data <- expand.grid(dimnames(means), stringsAsFactors = TRUE)
  # A factor can have any name that people give it.
  data$.mean <- as.vector(means)
  data
}

KivoDOEMainEffects <- function(model) {
  names <- colnames(two_level_runs(model)$signs)
  means <- vapply(names, function(name) level_means(model, name)$.mean, numeric(2))
  rownames(means) <- c("-", "+")
  means
}

KivoDOEInteractions <- function(model) {
  pairs <- interaction_pairs(model)
  means <- vapply(pairs, function(pair) level_means(model, pair)$.mean, numeric(4))
  rownames(means) <- c("-:-", "+:-", "-:+", "+:+")
  means
}

interaction_pairs <- function(model) {
  names <- colnames(two_level_runs(model)$signs)
  sets <- model_sets(model, names)
  sets <- sets[rowSums(sets) == 2, , drop = FALSE]
  if (!nrow(sets)) stop("The model has no interactions of two factors.", call. = FALSE)
  pairs <- apply(sets > 0, 1, function(used) names[used], simplify = FALSE)
  setNames(pairs, set_names(sets, names))
}
