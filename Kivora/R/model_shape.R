# Other data than those of the fit, brought into their shape before a model sees them: many go by the order of levels,
# or take texts for numbers.

# Factors, which may have come as texts, get the levels of the fit in its order, and numbers and truth values their
# kind. Values that the model does not know become missing; `unknown` has them by variable, `known` what it knows.
in_shape_of <- function(data, model) {
  known <- utils::modifyList(known_columns(model), known_times(model))
  unknown <- list()
  for (name in setdiff(names(known), dependent_variables(model))) {
    if (name %in% names(data)) {
      variables <- name
      values <- data[[name]]
      data[[name]] <- as_kind(values, known[[name]])
      new <- is.na(data[[name]]) & !is.na(values)
    } else {
      # The model may know a term such as factor(gear).
      variables <- if (is.factor(known[[name]])) all.vars(str2lang(name))
      if (!length(variables) || !all(variables %in% names(data))) next
      # strata() need not be attached.
      values <- eval(str2lang(name), data, asNamespace("survival"))
      new <- !is.na(values) & !as.character(values) %in% levels(known[[name]])
      data[new, variables] <- NA
    }
    if (any(new)) unknown[[variables[1]]] <- values[new]
  }
  # Without a formula, some go by the places of the columns.
  if (is.null(formula_of(model))) data <- data[independent_variables(model)]
  list(data = data, unknown = unknown, known = known)
}

# Numbers that came as texts stay so: `scoring_problems` tells them.
as_kind <- function(values, like) {
  is_text <- holds_texts(values)
  if (is.factor(like)) factor(values, levels(like), ordered = is.ordered(like))
  else if (is_time(like)) as_time(values, like)
  else if (is.logical(like) && is_text) as.logical(as.character(values))
  else if (is.logical(like) && all(values %in% c(0, 1, NA))) as.logical(values)
  else if (!is.numeric(like) || !(is.numeric(values) || is.logical(values))) values
  else if (is.integer(like) && all(values %% 1 == 0, na.rm = TRUE)) as.integer(values)
  else as.numeric(values)
}

as_time <- function(values, like) {
  if (is.numeric(values) || inherits(values, class(like)[1])) values
  else if (inherits(like, "Date")) as.Date(as.character(values), optional = TRUE)
  else as.POSIXct(if (is.factor(values)) as.character(values) else values, optional = TRUE)
}

# Most models take dates and times for numbers, and forget in which unit these were.
known_times <- function(model) {
  if (isS4(model)) return(list())
  fitted <- attr(model, "columns") %||% model[["model"]] %||% data_of_call(model$call)
  lapply(Filter(is_time, as.list(fitted)), function(column) column[0])
}

# An empty column for each variable of which the model knows the kind.
known_columns <- function(model) UseMethod("known_columns")

known_columns.default <- function(model) {
  levels <- attr(model, "xlevels") %||% if (is.list(model)) model[["xlevels"]]
  classes <- tryCatch(attr(stats::terms(model), "dataClasses"), error = function(error) NULL)
  c(known_factors(levels, classes), lapply(classes[classes %in% c("numeric", "logical")], vector, 0))
}

known_factors <- function(levels, classes = NULL) {
  Map(function(name, levels) factor(NULL, levels, ordered = "ordered" %in% classes[name]), names(levels), levels)
}

only_numbers <- function(model) sapply(independent_variables(model), function(name) numeric(), simplify = FALSE)

# Models from older files have noted texts without their levels.
noted_kinds <- function(model) Filter(Negate(is.character), as.list(attr(model, "columns")))

# The data of a model's call, where they are still there. Others may have their name by now, so that only the names and
# classes of variables are sure enough.
data_of_call <- function(call) {
  tryCatch(as.data.frame(eval(call$data %||% call$x, globalenv())), error = function(error) NULL)
}

# Forests number texts by the alphabet and take them for numbers, as they do with ordered factors.
kinds_of <- function(columns, ordered = TRUE) {
  lapply(columns, function(column) (if (is.character(column)) factor(column, ordered = ordered) else column)[0])
}
