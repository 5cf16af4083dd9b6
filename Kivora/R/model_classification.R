# How well predicted levels agree with the true ones.

# Shows both beside each other, with the measures of agreement. Of two levels, the one of interest counts as positive,
# or else the second one of the model. `weights` tells how many cases a row stands for.
KivoConfusionMatrixTrain <- function(predictions, reference, levelOfInterest = "", weights = 1) {
  # The model could not be made, which R has told.
  if (is.null(predictions)) return(invisible())
  if (is.numeric(predictions) && !all(predictions %in% c(reference, NA))) {
    cat("There is no confusion matrix, because the model predicts numbers, not levels.\n")
    return(invisible())
  }
  known <- levels(as.factor(predictions))
  actual <- levels(factor(reference))
  if (length(known) && length(actual) && !any(actual %in% known)) {
    cat("There is no confusion matrix, because the model predicts ", shorten_list(known), ", but the dataset holds ",
        shorten_list(actual), ".\n", sep = "")
    return(invisible())
  }
  levels <- union(known, actual)
  positive <- if (levelOfInterest %in% levels) levelOfInterest else levels[2]
  cases <- data.frame(Predicted = factor(predictions, levels), Actual = factor(reference, levels), weights)
  table <- as.table(as.matrix(stats::xtabs(weights ~ Predicted + Actual, cases)))
  if (sum(table) == 0) {
    cat("There is no confusion matrix, because the model could predict no row. Missing values may be the reason.\n")
    return(invisible())
  }
  result <- caret::confusionMatrix(table, positive = positive)
  by_level <- result$byClass
  KivoFormat(result$table, "Confusion Matrix")
  KivoFormat(cbind(Values = result$overall), "Accuracy and Kappa Statistics")
  if (is.matrix(by_level)) KivoFormat(by_level, "Additional Statistics")
  else KivoFormat(cbind(Values = by_level), "Additional Statistics", perTableFooter = about_positive(positive))
  invisible(result)
}

KivoConfusionMatrix <- function(modelname, showConfusionMatrix = TRUE, predictions, levelOfInterest = "",
                                datasetname) {
  outcome <- getModelDependentVariable(modelname)
  data <- get_dataset(datasetname)
  problem <- if (grepl(",", outcome)) {
    paste("A confusion matrix cannot be created as the model has more than one dependent variable:", outcome)
  } else if (!nzchar(outcome)) {
    "There is no confusion matrix, because the model does not tell which variable it predicts."
  } else if (!outcome %in% names(data)) {
    paste0(
      "A confusion matrix and a ROC table cannot be created as the dependent/reference variable: ", outcome,
      " cannot be found in the dataset being scored"
    )
  }
  if (!is.null(problem)) cat(problem, "\n")
  else if (showConfusionMatrix) {
    KivoConfusionMatrixTrain(predictions, data[[outcome]], levelOfInterest, cases_in_rows(get_model(modelname), data))
  }
}

# How many cases the rows stand for, where the model was fitted to such counts.
cases_in_rows <- function(model, data) {
  weights <- if (inherits(model, c("glm", "multinom"))) model$call$weights
  cases <- if (is.name(weights)) data[[as.character(weights)]]
  if (is.numeric(cases) && all(cases %% 1 == 0 & cases >= 0, na.rm = TRUE)) cases else 1
}

# What each cutoff makes of the chances of the second level: a row counts as positive from the cutoff on. Of very many
# cutoffs, some hundred are shown, spread evenly over the rows.
createROCTable <- function(predictedprobs, dependentvariable, modelname = NULL, datasetname = NULL) {
  whole <- !is.na(predictedprobs) & !is.na(dependentvariable)
  positive <- (dependentvariable == levels(dependentvariable)[2])[whole]
  chances <- predictedprobs[whole]
  cutoffs <- sort(unique(chances), decreasing = TRUE)
  reached <- function(rows) cumsum(tabulate(match(chances[rows], cutoffs), length(cutoffs)))
  true <- reached(positive)
  false <- reached(!positive)
  table <- data.frame(
    Cutoff = cutoffs, Sensitivity = true / sum(positive), Specificity = 1 - false / sum(!positive),
    Accuracy = (true + sum(!positive) - false) / length(positive), `True positives` = true, `False positives` = false,
    `True negatives` = sum(!positive) - false, `False negatives` = sum(positive) - true, check.names = FALSE
  )
  shown <- unique(round(seq(1, length(cutoffs), length.out = min(length(cutoffs), 500))))
  table <- data.frame(table[shown, ], check.names = FALSE, row.names = NULL)
  structure(table, KivoFootnote_Kivofooter = about_positive(levels(dependentvariable)[2]))
}

# Else nobody could tell whether the sensitivity is that for the ill or for the healthy.
about_positive <- function(level) paste("Counted as positive:", level)
