#' How many trees does a random forest need?
#'
#' Gives the out-of-bag error of a random forest with fewer or more trees.
#' @param x a table of the predictors
#' @param y the outcome
#' @param startval,endval,stepval the fewest trees, the most, and the steps between
#' @param ... further arguments of [randomForest::randomForest()]
#' @examples
#' KivoMultiRandomForest(iris[1:4], iris$Species, startval = 20, endval = 100, stepval = 20)
KivoMultiRandomForest <- function(x, y, startval, endval, stepval, ...) {
  if (startval > endval) stop("There are fewer trees at the end than at the start.", call. = FALSE)
  # The first trees of a large forest are a small one.
  forest <- randomForest::randomForest(x, y, ntree = endval, ...)
  trees <- seq(startval, endval, stepval)
  errors <- if (forest$type == "regression") forest$mse[trees] else forest$err.rate[trees, "OOB"]
  message("The out-of-bag error is least with ", trees[which.min(errors)], " trees.")
  data.frame(`Number of trees` = trees, `Out-of-bag error` = errors, check.names = FALSE)
}

#' The summary of a random forest
#'
#' Gives tables for [KivoFormat()].
#' @param forest what [randomForest::randomForest()] has made
#' @examples
#' KivoFormat(KivoPrintRandomForest(randomForest::randomForest(Species ~ ., iris)))
KivoPrintRandomForest <- function(forest) {
  errors <- switch(forest$type,
    classification = list(`Out-of-bag error` = forest$err.rate[[forest$ntree, "OOB"]]),
    regression = list(
      `Mean of squared residuals` = forest$mse[forest$ntree], `Variance explained` = forest$rsq[forest$ntree]
    )
  )
  figures <- list(Type = forest$type, Trees = forest$ntree, `Variables tried at each split` = forest$mtry)
  list(
    `Random forest` = as.data.frame(c(figures, errors), optional = TRUE),
    `Out-of-bag confusion matrix` = forest$confusion
  )
}
