# What models know of the variables that they were fitted to: the names, and the levels in their order.
#
# Dialogs note on a model, as attributes, what it may not tell itself: `depvar` and `indepvar` (the names of its
# variables), `depVarSample` (two values of the dependent one), `classDepVar` (its class).

# Notes what scoring needs to know of the variables. Without `independent`, the formula of the model tells the names.
KivoNoteVariables <- function(model, data, dependent, independent = NULL) {
  if (length(dependent) == 1) {
    outcome <- data[[dependent]]
    attr(model, "classDepVar") <- class(outcome)
    attr(model, "depVarSample") <- utils::head(unique(outcome[!is.na(outcome)]), 2)
  }
  if (length(independent)) attributes(model)[c("depvar", "indepvar")] <- list(dependent, independent)
  model
}

getModelDependentVariable <- function(modelname) toString(dependent_variables(get_model(modelname)))

dependent_variables <- function(model) {
  noted <- noted_names(attr(model, "depvar"))
  if (length(noted)) return(noted)
  formula <- formula_of(model)
  if (length(formula) == 3) return(all.vars(formula[[2]]))
  # Some functions take the outcome by itself: train(x, y = people$town).
  outcome <- if (isS4(model)) NULL else model[["call"]]$y
  if (is.call(outcome) && identical(outcome[[1]], quote(`$`))) as.character(outcome[[3]]) else character()
}

independent_variables <- function(model) {
  noted <- noted_names(attr(model, "indepvar"))
  formula <- formula_of(model)
  names <- if (length(noted)) noted
           else if (inherits(model, "nls")) names(model$dataClasses) # The formula holds parameters, too.
           else if (is.null(formula)) fitted_columns(model)
           else all.vars(formula[[length(formula)]])
  setdiff(names, dependent_variables(model))
}

# Models from files may hold the names as R code, such as "c('x1','x2')" or "x1+x2".
noted_names <- function(names) {
  unlist(strsplit(gsub("^c\\(|\\)$|['\" ]", "", as.character(names)), "[,+]"))
}

formula_of <- function(model) {
  kept <- switch(class(model)[1],
    BinaryTree = , RandomForest = call("~", model@data@formula$response[[2]], model@data@formula$input[[2]]),
    gbm = model$Terms,
    ksvm = model@terms,
    ranger = match.call(ranger::ranger, model$call)$formula,
    model
  )
  if (!is.null(kept)) tryCatch(stats::formula(kept), error = function(error) NULL)
}

# The columns of a model that was fitted to a table, not by a formula.
fitted_columns <- function(model) {
  switch(class(model)[1],
    elnet = , lognet = rownames(model$beta),
    knn3 = colnames(model$learn$X),
    multnet = rownames(model$beta[[1]]),
    NaiveBayes = , naiveBayes = names(model$tables),
    randomForest = names(model$forest$xlevels),
    ranger = model$forest$independent.variable.names,
    train = setdiff(names(model$trainingData), ".outcome")
  )
}

# An empty factor for each variable of which the model knows the levels.
known_factors <- function(model) UseMethod("known_factors")

known_factors.default <- function(model) {
  levels <- attr(model, "xlevels") %||% if (is.list(model)) model[["xlevels"]]
  classes <- tryCatch(attr(stats::terms(model), "dataClasses"), error = function(error) NULL)
  Map(function(name, levels) factor(NULL, levels, ordered = classes[name] %in% "ordered"), names(levels), levels)
}

known_factors.randomForest <- function(model) {
  levels <- Filter(is.character, model$forest$xlevels)
  # An ordered factor counts as a number.
  Map(function(name, levels) factor(NULL, levels, ordered = model$forest$ncat[[name]] == 1), names(levels), levels)
}

# By default it keeps no levels, only their numbers. Then the data of its call tell them, if they are still there.
known_factors.ranger <- function(model) {
  kept <- Filter(length, model$forest$covariate.levels)
  if (length(kept)) return(lapply(kept, function(levels) factor(NULL, levels)))
  call <- match.call(ranger::ranger, model$call)
  data <- tryCatch(eval(call$data %||% call$x, globalenv()), error = function(error) NULL)
  texts_as_factors(as.list(data)[independent_variables(model)])
}

known_factors.gbm <- function(model) {
  lapply(Filter(is.character, setNames(model$var.levels, model$var.names)), function(levels) factor(NULL, levels))
}

known_factors.train <- function(model) {
  if (inherits(model, "train.formula")) NextMethod() else texts_as_factors(model$trainingData)
}

# Forests number texts by the alphabet and take them for numbers, as they do with ordered factors.
texts_as_factors <- function(columns) {
  Filter(is.factor, lapply(columns, function(column) {
    if (is.character(column)) factor(column, ordered = TRUE) else column
  }))
}

# Only those of the fixed effects: random ones may have new levels.
known_factors.lmerModLmerTest <- function(model) {
  Filter(is.factor, model@frame[rownames(attr(stats::terms(model), "factors"))])
}

known_factors.BinaryTree <- function(model) Filter(is.factor, model@data@get("input"))

known_factors.RandomForest <- known_factors.BinaryTree

# Brings data into the shape that the model was fitted to. Factors, which may have come as texts, get its levels in its
# order: many models go by that. Values that it does not know become missing; `unknown` has them by variable.
in_shape_of <- function(data, model) {
  known <- known_factors(model)
  unknown <- list()
  for (name in names(known)) {
    # The model may know a term such as factor(gear).
    is_column <- name %in% names(data)
    variables <- if (is_column) name else all.vars(str2lang(name))
    if (!all(variables %in% names(data))) next
    values <- if (is_column) data[[name]] else eval(str2lang(name), data)
    new <- !is.na(values) & !as.character(values) %in% levels(known[[name]])
    if (any(new)) unknown[[name]] <- values[new]
    if (is_column) data[[name]] <- factor(values, levels(known[[name]]), ordered = is.ordered(known[[name]]))
    else data[new, variables] <- NA
  }
  list(data = data, unknown = unknown)
}
