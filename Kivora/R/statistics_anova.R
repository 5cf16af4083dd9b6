#' Analysis of variance of type II or III
#'
#' Tells how much each term of a linear model explains beside all others.
#' @param model the model
#' @param type `"II"` or `"III"`
#' @examples
#' KivoAnova(lm(len ~ supp * factor(dose), ToothGrowth))
# car takes the residuals for none when their squares add up to less than 0.000000015, whatever the unit; so the model's
# outcome is first brought to a spread of 1.
KivoAnova <- function(model, type = "III") {
  unit <- stats::sd(stats::model.response(stats::model.frame(model)))
  if (is.na(unit) || unit == 0 || unit > 1) return(car::Anova(model, type = type))
  in_units <- c("coefficients", "residuals", "effects", "fitted.values")
  model[in_units] <- lapply(model[in_units], `/`, unit)
  model$model[[1]] <- model$model[[1]] / unit
  table <- car::Anova(model, type = type)
  table$`Sum Sq` <- table$`Sum Sq` * unit^2
  table
}
