# What models predict for the rows of a dataset: a list of `values`, and of `chances` with a column for each level where
# the model tells them.
# A class of models that R's predict() serves with numbers needs no method here.
predictions <- function(model, data) UseMethod("predictions")

predictions.default <- function(model, data) {
  values <- stats::predict(model, newdata = data)
  list(values = if (NCOL(values) == 1) as.vector(values) else values)
}

# The likeliest level for each row. R gives a single row as a vector, and of two levels often the second one only.
likeliest <- function(chances, levels, data) {
  chances <- matrix(as.matrix(chances), nrow(data))
  if (ncol(chances) == 1) chances <- cbind(1 - chances, chances)
  colnames(chances) <- levels
  list(values = factor(levels[max.col(chances, "first")], levels), chances = chances)
}
