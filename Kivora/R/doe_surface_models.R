# Response surfaces: linear models with squares and interactions of numbers, and what their shape says.

# Fits the model. Beside R's own terms, the formula may hold FO(a, b) for first-order terms, TWI() for the interactions
# of two, PQ() for squares, and SO() for all three.
KivoDOESurface <- function(formula, data, na.action = stats::na.exclude) {
  terms <- list(FO = first_order, TWI = two_way_interactions, PQ = pure_quadratic)
  formula[[3]] <- without_SO(formula[[3]])
  environment(formula) <- list2env(terms, parent = environment(formula))
  model <- stats::lm(formula, data, na.action = na.action)
  model$call <- call("lm", formula = formula, data = substitute(data))
  # Coefficients are called "a:b" rather than "TWI(a, b)a:b".
  terms <- attr(stats::terms(model), "term.labels")
  for (i in which(terms %in% names(model$model))) {
    columns <- colnames(model$model[[terms[i]]])
    if (!is.null(columns)) names(model$coefficients)[model$assign == i] <- columns
  }
  model
}

without_SO <- function(part) {
  if (!is.call(part)) return(part)
  if (!identical(part[[1]], quote(SO))) {
    part[-1] <- lapply(part[-1], without_SO)
    return(part)
  }
  calls <- lapply(c("FO", if (length(part) > 2) "TWI", "PQ"), function(name) {
    part[[1]] <- as.name(name)
    part
  })
  Reduce(function(left, right) call("+", left, right), calls)
}

first_order <- function(...) {
  columns <- cbind(...)
  colnames(columns) <- vapply(as.list(substitute(list(...)))[-1], deparse1, "")
  columns
}

pure_quadratic <- function(...) {
  columns <- cbind(...)^2
  colnames(columns) <- paste0(vapply(as.list(substitute(list(...)))[-1], deparse1, ""), "^2")
  columns
}

two_way_interactions <- function(...) {
  columns <- cbind(...)
  names <- vapply(as.list(substitute(list(...)))[-1], deparse1, "")
  pairs <- utils::combn(length(names), 2)
  products <- columns[, pairs[1, ], drop = FALSE] * columns[, pairs[2, ], drop = FALSE]
  colnames(products) <- paste(names[pairs[1, ]], names[pairs[2, ]], sep = ":")
  products
}

# Splits the residuals: repeated runs show the pure error, and what is left over is the model's lack of fit.
KivoDOELackOfFit <- function(model) {
  table <- as.data.frame(stats::anova(model))
  runs <- do.call(paste, as.data.frame(stats::model.matrix(model)))
  values <- stats::model.response(stats::model.frame(model))
  pure <- c(length(runs) - length(unique(runs)), sum((values - stats::ave(values, runs))^2))
  rest <- unlist(table["Residuals", 1:2], use.names = FALSE) - pure
  if (pure[1] > 0 && rest[1] > 0) {
    f <- (rest[2] / rest[1]) / (pure[2] / pure[1])
    table["Lack of fit", ] <- c(rest, rest[2] / rest[1], f, stats::pf(f, rest[1], pure[1], lower.tail = FALSE))
    table["Pure error", ] <- c(pure, pure[2] / pure[1], NA, NA)
  }
  structure(table, heading = "Analysis of variance", class = c("anova", "data.frame"))
}

# The surface as b'x + x'Bx, with x in units that make the variables comparable.
surface_shape <- function(model) {
  coefficients <- stats::coef(model)
  names(coefficients) <- sub("^I\\((.*)\\^2\\)$", "\\1^2", names(coefficients))
  data <- model_numbers(model)
  variables <- intersect(names(data), names(coefficients))
  if (!length(variables)) stop("The model has no first-order terms of numbers.", call. = FALSE)
  of <- function(names) ifelse(names %in% names(coefficients), coefficients[names], 0)
  mixed <- outer(variables, variables, function(x, y) (of(paste(x, y, sep = ":")) + of(paste(y, x, sep = ":"))) / 2)
  diag(mixed) <- of(paste0(variables, "^2"))
  if (anyNA(c(of(variables), mixed))) {
    stop("These runs can't tell all terms of the model apart. Leave some out, or add runs.", call. = FALSE)
  }
  range <- vapply(variables, function(name) unit_range(model, name, data[[name]]), numeric(2))
  middle <- colMeans(range)
  half <- (range[2, ] - range[1, ]) / 2
  linear <- unname(of(variables)) + 2 * drop(mixed %*% middle)
  list(linear = half * linear, quadratic = outer(half, half) * mixed, middle = middle, half = half)
}

# What -1 and 1 stand for: a design's levels. Values on both sides of zero are in such units already.
unit_range <- function(model, name, values) {
  levels <- attr(model_data(model), "design.info")$factor.names[[name]]
  if (is.numeric(levels)) range(levels)
  else if (min(values, na.rm = TRUE) < 0 && max(values, na.rm = TRUE) > 0) c(-1, 1)
  else range(values, na.rm = TRUE)
}

model_data <- function(model) eval(model$call$data, environment(stats::formula(model)))

model_numbers <- function(model) {
  names <- all.vars(stats::delete.response(stats::terms(model)))
  as.data.frame(Filter(is.numeric, as.list(model_data(model))[names]))
}

# Where the surface is level; NULL for a plane.
KivoDOEStationaryPoint <- function(model) {
  shape <- surface_shape(model)
  if (all(shape$quadratic == 0)) return()
  point <- tryCatch(solve(shape$quadratic, -shape$linear / 2), error = function(error) {
    stop("The surface has a ridge rather than a single stationary point.", call. = FALSE)
  })
  shape$middle + shape$half * point
}

# How the surface curves from there: down in directions with a negative value, up in the others.
KivoDOECanonical <- function(model) {
  shape <- surface_shape(model)
  if (all(shape$quadratic == 0)) return("The surface is a plane: nowhere is it level. Follow the steepest ascent.")
  found <- eigen(shape$quadratic)
  directions <- paste("Direction", seq_along(found$values))
  kind <- if (all(found$values < 0)) "a maximum" else if (all(found$values > 0)) "a minimum" else "a saddle point"
  list(
    paste("The stationary point is", kind),
    `Eigen Values` = matrix(found$values, 1, dimnames = list(NULL, directions)),
    `Eigen Vectors` = matrix(found$vectors, length(found$values), dimnames = list(names(shape$middle), directions))
  )
}

# The best points at growing distances from the middle of the runs; 1 is as far as the runs reach in one direction.
KivoDOESteepestAscent <- function(model, dist = seq(0, 5, by = 0.5)) {
  shape <- surface_shape(model)
  top <- max(eigen(shape$quadratic, only.values = TRUE)$values)
  best <- function(multiplier) {
    solve(multiplier * diag(length(shape$linear)) - shape$quadratic, shape$linear / 2)
  }
  length_of <- function(x) sqrt(sum(x^2))
  coded <- vapply(dist, function(radius) {
    if (radius == 0) return(0 * shape$linear)
    # The further the multiplier lies above the largest eigenvalue, the shorter the step.
    wide <- length_of(shape$linear) / radius
    found <- stats::uniroot(function(gap) length_of(best(top + exp(gap))) - radius,
                            log(wide) + c(-25, 5), extendInt = "downX", tol = 1e-10)
    best(top + exp(found$root))
  }, shape$linear)
  coded <- matrix(coded, ncol = length(dist))
  points <- as.data.frame(t(shape$middle + shape$half * coded))
  names(points) <- names(shape$middle)
  cbind(Distance = dist, points, Predicted = predict_surface(model, points))
}

# Other numbers are at `at`, or in their middle, and groups such as blocks at their first level.
predict_surface <- function(model, points, at = NULL) {
  data <- as.list(model_data(model))
  for (name in setdiff(all.vars(stats::delete.response(stats::terms(model))), names(points))) {
    column <- data[[name]]
    if (name %in% names(at)) points[[name]] <- at[[name]]
    else if (is.numeric(column)) points[[name]] <- mean(range(column, na.rm = TRUE))
    else points[[name]] <- sort(unique(column))[1]
  }
  unname(stats::predict(model, points))
}

# Draws the surface over each two of the variables; the others are at the stationary point, where there is one.
KivoDOEContours <- function(model, variables, at = KivoDOEStationaryPoint(model)) {
  each_surface(model, variables, at, function(x, y, z, names, title) {
    graphics::image(x, y, z, col = grDevices::hcl.colors(30, "Blue-Yellow", rev = FALSE), xlab = names[1],
                    ylab = names[2], main = title)
    graphics::contour(x, y, z, add = TRUE, labcex = 0.8)
  })
}

KivoDOEPerspectives <- function(model, variables, at = KivoDOEStationaryPoint(model), theta = 30) {
  each_surface(model, variables, at, function(x, y, z, names, title) {
    # A facet has the colour of the mean of its corners.
    facets <- (z[-1, -1] + z[-1, -ncol(z)] + z[-nrow(z), -1] + z[-nrow(z), -ncol(z)]) / 4
    colors <- grDevices::hcl.colors(30, "Blue-Yellow")[cut(facets, 30, labels = FALSE)]
    graphics::persp(x, y, z, theta = theta, phi = 25, col = colors, border = "grey40", ticktype = "detailed",
                    xlab = names[1], ylab = names[2], zlab = response_name(model), main = title, cex.axis = 0.7)
  })
}

each_surface <- function(model, variables, at, draw) {
  if (length(variables) < 2) stop("A surface needs two numeric predictors or more.", call. = FALSE)
  data <- model_numbers(model)
  for (names in utils::combn(variables, 2, simplify = FALSE)) {
    axes <- lapply(data[names], function(values) {
      seq(min(values, na.rm = TRUE), max(values, na.rm = TRUE), length.out = 31)
    })
    points <- setNames(expand.grid(axes), names)
    values <- matrix(predict_surface(model, points, at), 31)
    others <- setdiff(variables, names)
    held <- if (length(others) && length(at)) paste0("\n", paste(others, "=", signif(at[others], 4), collapse = ", "))
    draw(axes[[1]], axes[[2]], values, names, paste0(response_name(model), held))
  }
  invisible()
}
