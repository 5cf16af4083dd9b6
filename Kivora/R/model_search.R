# How the search for coefficients begins and ends. polr() and multinom() look for the best ones step by step. Where
# variables are large or far from 0, as incomes and years are, they stop too early and give wrong standard errors, without
# a word.

refine.polr <- function(model) {
  refit_standardised(model, names(model$coefficients), turn_back_ordinal, function(outcome, columns, weights) {
    KivoPolr(outcome ~ columns, weights = weights, method = model$method, Hess = TRUE,
             control = list(maxit = 1000, reltol = 1e-12))
  })
}

refine.multinom <- function(model) {
  slopes <- setdiff(model$vcoefnames, "(Intercept)")
  # Without an intercept, nothing can make up for other means.
  if (length(slopes) == length(model$vcoefnames)) return(model)
  refit_standardised(model, slopes, turn_back_multinomial, function(outcome, columns, weights) {
    nnet::multinom(outcome ~ columns, weights = weights, Hess = TRUE, maxit = 1000, reltol = 1e-12, trace = FALSE)
  })
}

# Fits such a model again to standardised variables, and turns what it finds back into coefficients of the variables
# themselves. The new fit stays with the model, which has its standard errors and intervals from there.
refit_standardised <- function(model, slopes, turn_back, fit_to) {
  frame <- stats::model.frame(model)
  if (!length(slopes) || !is.null(stats::model.offset(frame))) return(model)
  columns <- stats::model.matrix(stats::terms(model), frame, model$contrasts)[, slopes, drop = FALSE]
  spread <- apply(columns, 2, stats::sd)
  # Levels that never meet make a column of zeros.
  spread[spread == 0] <- 1
  columns <- scale(columns, scale = spread)
  if (qr(columns)$rank < ncol(columns)) {
    warning("Some terms say the same as others together, so their coefficients mean nothing. Leave one out.",
      call. = FALSE)
  }
  fit <- fit_to(stats::model.response(frame), columns, stats::model.weights(frame))
  same <- intersect(c("value", "deviance", "AIC", "fitted.values", "residuals", "convergence"), names(model))
  model[same] <- fit[same]
  model <- turn_back(model, fit, attr(columns, "scaled:center"), spread)
  class(model) <- c("KivoRefined", class(model))
  model
}

#' Fit models to counts of people
#'
#' Where a row stands for many people, [glm()] and [MASS::polr()] may find no beginning for their search.
#' `KivoBinomial()` takes the place of [binomial()], and `KivoPolr()` that of [MASS::polr()].
#' @param link how chances and terms go together: `"logit"`, `"probit"` and others
#' @examples
#' titanic <- as.data.frame(Titanic)
#' glm(Survived ~ Sex, KivoBinomial(), titanic, weights = Freq)
#' KivoPolr(Sat ~ Infl, MASS::housing, weights = Freq)
# R begins its search right beside the outcomes, the nearer the more people a row stands for, and may never come back from
# there; this begins with the share of all.
KivoBinomial <- function(link = "logit") {
  family <- stats::binomial(link)
  family$initialize <- bquote({
    .(family$initialize)
    mustart <- rep((sum(weights * y) + 0.5) / (sum(weights) + 1), nobs)
  })
  family
}

#' @rdname KivoBinomial
#' @param formula,data,weights,... as for [MASS::polr()]
# With weights of 1 on average, the coefficients are the same; all else grows with the weights.
KivoPolr <- function(formula, data = NULL, weights = NULL, ...) {
  call <- match.call()
  fit <- call
  fit[[1]] <- quote(MASS::polr)
  weights <- eval(call$weights, data, environment(formula))
  if (is.null(weights)) return(eval(fit, parent.frame()))
  unit <- mean(weights, na.rm = TRUE)
  fit$weights <- bquote(.(call$weights) / .(unit))
  model <- withCallingHandlers(eval(fit, parent.frame()), warning = function(warning) {
    # Such weights no longer look like counts.
    if (grepl("non-integer #successes", conditionMessage(warning))) invokeRestart("muffleWarning")
  })
  model$call <- call
  model$model$`(weights)` <- model$model$`(weights)` * unit
  grown <- intersect(c("deviance", "Hessian", "n", "nobs"), names(model))
  model[grown] <- lapply(model[grown], `*`, unit)
  model$df.residual <- model$n - model$edf
  model
}

turn_back_ordinal <- function(model, fit, center, spread) {
  model$coefficients[] <- fit$coefficients / spread
  shift <- sum(center * model$coefficients)
  model$zeta <- fit$zeta + shift
  model$lp <- fit$lp + shift
  thresholds <- length(fit$zeta)
  slopes <- length(spread)
  back <- rbind(
    cbind(diag(1 / spread, slopes), matrix(0, slopes, thresholds)),
    cbind(matrix(center / spread, thresholds, slopes, byrow = TRUE), diag(thresholds))
  )
  keep_fit(model, fit, back, spread)
}

turn_back_multinomial <- function(model, fit, center, spread) {
  one <- rbind(c(1, -center / spread), cbind(0, diag(1 / spread, length(spread))))
  coefficients <- one %*% t(rbind(stats::coef(fit)))
  # In the order of a network that has no inner neurons, and an input that is always 0.
  weights <- rbind(0, coefficients)
  model$wts <- c(if (ncol(weights) > 1) numeric(nrow(weights)), weights)
  keep_fit(model, fit, kronecker(diag(ncol(coefficients)), one), spread)
}

keep_fit <- function(model, fit, back, spread) {
  variances <- back %*% stats::vcov(fit) %*% t(back)
  model$refined <- list(fit = fit, spread = spread, variances = `dimnames<-`(variances, dimnames(model$Hessian)))
  model
}

# Smaller and larger models are refined as well, so that they compare.
update.KivoRefined <- function(object, ..., evaluate = TRUE) {
  class(object) <- class(object)[-1]
  call <- call("KivoRefine", stats::update(object, ..., evaluate = FALSE))
  if (evaluate) eval(call, parent.frame()) else call
}

vcov.KivoRefined <- function(object, ...) object$refined$variances

# Ordinal models have intervals from how much worse they fit with other coefficients; R searches for these the same way.
confint.KivoRefined <- function(object, parm, level = 0.95, ...) {
  if (!inherits(object, "polr")) return(NextMethod())
  intervals <- stats::confint(object$refined$fit, level = level)
  if (!is.matrix(intervals)) return(intervals / object$refined$spread)
  rownames(intervals) <- names(object$coefficients)
  intervals / object$refined$spread
}
