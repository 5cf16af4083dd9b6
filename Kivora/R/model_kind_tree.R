# Decision trees: rpart::rpart(), C50::C5.0(), party::ctree(), and the forests of party::cforest().

predictions.rpart <- function(model, data) {
  if (model$method != "class") return(NextMethod())
  likeliest(stats::predict(model, data, type = "prob"), attr(model, "ylevels"), data)
}

# Trees predict from what a row has.
needed_variables.rpart <- function(model) character()

predictions.C5.0 <- function(model, data) {
  likeliest(stats::predict(model, data, type = "prob"), model$levels, data)
}

predictions.BinaryTree <- function(model, data) {
  levels <- levels(model@responses@variables[[1]])
  if (is.null(levels)) return(list(values = drop(stats::predict(model, newdata = data))))
  likeliest(do.call(rbind, stats::predict(model, newdata = data, type = "prob")), levels, data)
}

predictions.RandomForest <- predictions.BinaryTree

known_columns.BinaryTree <- function(model) kinds_of(model@data@get("input"))

known_columns.RandomForest <- known_columns.BinaryTree

formula_of.BinaryTree <- function(model) {
  formula <- model@data@formula
  formula_of(call("~", formula$response[[2]], formula$input[[2]]))
}

formula_of.RandomForest <- formula_of.BinaryTree
