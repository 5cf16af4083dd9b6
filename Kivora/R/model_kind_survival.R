# Models of the time until an event: survival::coxph() and survival::survreg().

# Compared within strata, the hazard would depend on what the dataset of the fit holds by now.
predictions.coxph <- function(model, data) {
  list(values = as.vector(stats::predict(model, data, reference = "sample")))
}

predicted_quantity.coxph <- function(model) "the logarithm of the hazard, which only tells how rows compare"

# Where a variable holds large numbers, as counts of cells are, its coefficient varies little. survival takes that for
# nothing, and so leaves the variable out of Wald's test of the whole model.
refine.coxph <- function(model) {
  if (model$nevent == 0) stop("No row that is complete has an event, so there is nothing to explain.", call. = FALSE)
  # Smooth terms have tests of their own, and strata alone have none.
  if (inherits(model, c("coxph.penal", "coxph.null"))) return(model)
  known <- which(diag(model$var) > 0)
  if (!length(known)) {
    stop("Whenever an event happens, all rows that are still watched have the same values, so these explain nothing.",
      call. = FALSE)
  }
  variances <- model$var[known, known, drop = FALSE]
  z <- model$coefficients[known] / sqrt(diag(variances))
  model$wald.test <- c(z %*% solve(stats::cov2cor(variances), z))
  model
}

rows_used.coxph <- function(model) model$n

coefficient_table.survreg <- function(model) summary(model)$table
