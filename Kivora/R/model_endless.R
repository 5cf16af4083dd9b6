# Where all rows of a group, or none, have an outcome, the best coefficient is infinite: the fit gives up on the way there,
# with a standard error that means nothing. One more step would lead further, and leave the errors greater still.
endless_terms <- function(model) UseMethod("endless_terms")

endless_terms.default <- function(model) NULL

endless_terms.KivoRefined <- function(model) model$refined$endless

# For an outcome of two kinds.
endless_of_two <- function(fit, terms) {
  terms <- terms[, !is.na(stats::coef(fit)), drop = FALSE]
  step <- stats::lm.wfit(terms, fit$residuals, fit$weights)$coefficients
  further <- fit$linear.predictors + c(terms %*% replace(step, is.na(step), 0))
  family <- fit$family
  weights <- fit$prior.weights * family$mu.eta(further)^2 / family$variance(family$linkinv(further))
  errors <- function(weights) sqrt(diag(chol2inv(qr.R(qr(sqrt(weights) * terms, tol = 1e-14)))))
  colnames(terms)[which(errors(weights) > 1.2 * errors(fit$weights))]
}

# A table or, for several outcomes, one for each.
without_endless <- function(intervals, model) {
  endless <- endless_terms(model)
  if (length(dim(intervals)) == 2) return(replace(intervals, rownames(intervals) %in% endless, NA))
  for (level in dimnames(intervals)[[3]]) {
    intervals[paste0(level, ":", rownames(intervals)) %in% endless, , level] <- NA
  }
  intervals
}

endless_note <- function(terms) {
  if (length(terms)) {
    paste("As some outcomes are certain, only an analysis of deviance by likelihood ratios (LR) can test:", toString(terms))
  }
}

#' Say which terms only an analysis of deviance can test
#'
#' Where all rows of a group have the same outcome, the best coefficient is infinite. Its standard error and p-value would
#' mean nothing, and so are missing in summaries of the model. Gives a note, or nothing.
#' @param model a generalized linear or Cox model, or what [KivoRefine()] has made of an ordinal or multinomial one
#' @examples
#' answers <- data.frame(group = rep(c("a", "b"), c(30, 3)), pain = ordered(c(rep(1:3, 10), 1, 1, 1)))
#' KivoEndlessNote(KivoRefine(MASS::polr(pain ~ group, answers, Hess = TRUE)))
KivoEndlessNote <- function(model) endless_note(endless_terms(model))
