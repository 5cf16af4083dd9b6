# Effects of factors with two levels, from a design with a response or from a linear model of one. An effect is how much
# the response changes from the low to the high level.

# The factors as signs, and the response; center points are left out.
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
  signs <- vapply(variables, function(column) {
    numbers <- if (is.factor(column) || is.character(column)) as.numeric(factor(column)) else as.numeric(column)
    2 * (numbers - min(numbers)) / diff(range(numbers)) - 1
  }, numeric(length(y)))
  corners <- rowSums(abs(signs) != 1) == 0
  if (sum(corners) < 2 || any(abs(signs[!corners, ]) > 1e-9)) {
    stop("This is for factors with two levels each.", call. = FALSE)
  }
  levels <- lapply(variables, function(column) as.character(sort(unique(column[corners]))))
  list(signs = signs[corners, , drop = FALSE], y = y[corners], levels = levels, corners = corners)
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
  factors <- attr(stats::terms(model), "factors")
  t(factors[names, , drop = FALSE] > 0) * 1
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

# Effects that are only chance lie on a line through zero. Those beyond Lenth's margin of error at `alpha` are labelled.
KivoDOEDanielPlot <- function(object, response = NULL, code = FALSE, autolab = TRUE, alpha = 0.05, half = FALSE) {
  effects <- sort(KivoDOEEffects(object, response, code))
  if (half) effects <- sort(abs(effects))
  chances <- stats::ppoints(length(effects), 0.5)
  data <- data.frame(
    effect = effects, score = stats::qnorm(if (half) (1 + chances) / 2 else chances),
    large = abs(effects) > lenth_margin(effects, alpha)
  )
  data$label <- ifelse(data$large | !autolab, names(effects), "")
  ggplot2::ggplot(data, ggplot2::aes(effect, score)) +
    ggplot2::geom_point(ggplot2::aes(shape = large), size = 2.5, color = "steelblue", show.legend = FALSE) +
    ggplot2::scale_shape_manual(values = c(`FALSE` = 1, `TRUE` = 19)) +
    ggplot2::geom_text(ggplot2::aes(label = label), vjust = -0.8, size = 3.5) +
    ggplot2::scale_x_continuous(expand = ggplot2::expansion(0.12)) +
    ggplot2::scale_y_continuous(expand = ggplot2::expansion(0.1)) +
    ggplot2::labs(
      x = if (half) "Absolute effect" else "Effect", y = if (half) "Half-normal score" else "Normal score",
      title = paste(if (half) "Half-normal plot" else "Normal plot", "of effects, alpha =", alpha)
    )
}

lenth_margin <- function(effects, alpha) {
  sizes <- abs(effects)
  first <- 1.5 * stats::median(sizes)
  error <- 1.5 * stats::median(sizes[sizes < 2.5 * first])
  stats::qt(1 - alpha / 2, length(effects) / 3) * error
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
  values <- if (modeled) stats::fitted(model)[runs$corners] else runs$y
  groups <- lapply(names, function(name) factor(runs$signs[, name], c(-1, 1), runs$levels[[name]]))
  means <- tapply(values, setNames(groups, names), mean)
  data <- expand.grid(dimnames(means), stringsAsFactors = TRUE)
  data$mean <- as.vector(means)
  data
}

KivoDOEMainEffects <- function(model) {
  names <- colnames(two_level_runs(model)$signs)
  means <- vapply(names, function(name) level_means(model, name)$mean, numeric(2))
  rownames(means) <- c("-", "+")
  means
}

KivoDOEInteractions <- function(model) {
  pairs <- interaction_pairs(model)
  means <- vapply(pairs, function(pair) level_means(model, pair)$mean, numeric(4))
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

KivoDOEMainEffectsPlot <- function(model) {
  data <- do.call(rbind, lapply(colnames(two_level_runs(model)$signs), function(name) {
    data.frame(factor = name, setNames(level_means(model, name), c("level", "mean")))
  }))
  data$factor <- factor(data$factor, unique(data$factor))
  ggplot2::ggplot(data, ggplot2::aes(level, mean, group = factor)) +
    ggplot2::geom_hline(yintercept = mean(data$mean), linetype = "dotted") +
    ggplot2::geom_line(color = "steelblue") +
    ggplot2::geom_point(color = "steelblue", size = 2.5) +
    ggplot2::facet_wrap(~factor, scales = "free_x") +
    ggplot2::labs(x = NULL, y = paste("Mean of", response_name(model)), title = "Main effects")
}

# Lines that are not parallel show an interaction.
KivoDOEInteractionPlot <- function(model, show.alias = FALSE) {
  pairs <- interaction_pairs(model)
  titles <- names(pairs)
  if (show.alias) {
    chains <- strsplit(KivoDOEAliases(model), " = ", fixed = TRUE)
    titles <- vapply(titles, function(title) {
      chain <- Filter(function(names) title %in% sub("^-", "", names), chains)
      if (length(chain)) paste(unique(c(title, sub("^-", "", chain[[1]]))), collapse = " = ") else title
    }, "")
  }
  data <- do.call(rbind, Map(function(pair, title) {
    means <- level_means(model, pair)
    data.frame(pair = title, level = means[[1]], line = paste(pair[2], means[[2]], sep = " = "),
               high = factor(as.numeric(means[[2]]), labels = c("low", "high")), mean = means$mean)
  }, pairs, titles))
  data$pair <- factor(data$pair, unique(data$pair))
  ggplot2::ggplot(data, ggplot2::aes(level, mean, group = line, color = high)) +
    ggplot2::geom_line() +
    ggplot2::geom_point(size = 2.5) +
    ggplot2::facet_wrap(~pair, scales = "free_x") +
    ggplot2::labs(x = "Level of the first factor", y = paste("Mean of", response_name(model)),
                  color = "Second factor", title = "Interactions")
}

# The means at the corners of a cube that three factors span.
KivoDOECubePlot <- function(model, eff1, eff2, eff3, modeled = TRUE, round = 2) {
  names <- c(eff1, eff2, eff3)
  data <- level_means(model, names, modeled)
  position <- vapply(data[names], function(column) as.numeric(column) - 1, numeric(8))
  data$x <- position[, 1] + 0.45 * position[, 3]
  data$y <- position[, 2] + 0.35 * position[, 3]
  data$text <- ifelse(is.na(data$mean), "no run", format(round(data$mean, round), trim = TRUE))
  apart <- as.matrix(stats::dist(position, "manhattan"))
  edges <- which(apart == 1 & upper.tri(apart), arr.ind = TRUE)
  lines <- data.frame(data[edges[, 1], c("x", "y")], to = data[edges[, 2], c("x", "y")])
  sides <- vapply(names, function(name) paste0(name, ": ", paste(levels(data[[name]]), collapse = " to ")), "")
  ggplot2::ggplot(data, ggplot2::aes(x, y)) +
    ggplot2::geom_segment(ggplot2::aes(xend = to.x, yend = to.y), lines, color = "grey60") +
    ggplot2::geom_label(ggplot2::aes(label = text)) +
    ggplot2::annotate("text", 1.3, 0.1, label = sides[3], angle = 38, hjust = 0.3) +
    ggplot2::scale_x_continuous(expand = ggplot2::expansion(0.12), breaks = NULL) +
    ggplot2::scale_y_continuous(expand = ggplot2::expansion(0.1), breaks = NULL) +
    ggplot2::labs(x = sides[1], y = sides[2],
                  title = paste(if (modeled) "Modeled means" else "Means", "of", response_name(model)))
}

response_name <- function(model) deparse1(stats::formula(model)[[2]])
