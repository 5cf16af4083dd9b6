# Models of a time series.

result_parts.Arima <- function(object) {
  estimates <- object$coef
  errors <- sqrt(diag(object$var.coef))[names(estimates)]
  z <- estimates / errors
  coefficients <- cbind(Estimate = estimates, `Std. Error` = errors, z = z, `Pr(>|z|)` = 2 * stats::pnorm(-abs(z)))
  parts_present(
    text_part(paste0(as.character(object), ", for ", object$series)),
    if (length(estimates)) matrix_part(coefficients, title = "Coefficients"),
    figures_part(
      "Model fit", Values = stats::nobs(object), `Sigma squared` = object$sigma2, `Log-likelihood` = object$loglik,
      AIC = object$aic, AICc = object$aicc, BIC = object$bic
    )
  )
}

result_parts.HoltWinters <- function(object) {
  # What the model leaves out is FALSE.
  used <- Filter(is.numeric, object[c("alpha", "beta", "gamma")])
  kind <- c(
    "Holt-Winters smoothing", if ("beta" %in% names(used)) "with a trend",
    if ("gamma" %in% names(used)) paste("with", object$seasonal, "seasons")
  )
  parts_present(
    text_part(paste(kind, collapse = ", ")),
    do.call(figures_part, c("Smoothing parameters", used, `Sum of squared errors` = object$SSE)),
    matrix_part(cbind(Value = as.matrix(object$coefficients)[, 1]), title = "Coefficients")
  )
}
