# Adds and removes terms of a model as long as that lowers the criterion. "backward" starts with the model itself,
# "forward" without any terms; "backward/forward" and "forward/backward" may take a step back.
KivoStepAIC <- function(model, direction = "backward/forward", criterion = "BIC") {
  start <- sub("/.*", "", direction)
  scope <- list(lower = ~1, upper = stats::formula(model))
  rows <- NROW(stats::fitted(model))
  if (start == "forward") model <- stats::update(model, . ~ 1)
  MASS::stepAIC(
    model, scope, direction = if (direction == start) start else "both", trace = 0,
    k = if (criterion == "BIC") log(rows) else 2
  )
}
