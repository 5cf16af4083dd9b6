# A factor-details table has a column for each factor of an experiment, with its levels one below the other.

# Factors beyond the given levels, and all of them unless `autofil_levels`, have empty cells to be filled in the grid.
KivoDOESetupFactorDataGrid <- function(num_factors, num_factor_levels = 2, factor_levels = c(-1, 1),
                                       autofil_levels = TRUE) {
  if (num_factors < 1 || num_factor_levels < 1) stop("A factor table needs a factor and a level.", call. = FALSE)
  levels <- factor_levels[seq_len(num_factor_levels)]
  if (!autofil_levels) levels <- replace(levels, TRUE, NA)
  as.data.frame(setNames(rep(list(levels), num_factors), paste0("F", seq_len(num_factors))))
}

# The factors as the functions that make designs take them. Without names, all columns of the table are factors.
# Dialogs that other people wrote may pass further arguments.
KivoDOECreateFactorListParam <- function(factor_dataframe, factor_names = NULL, ...) {
  levels <- lapply(as.list(factor_dataframe)[factor_names %||% names(factor_dataframe)], function(column) {
    texts <- unique(trimws(as.character(column)))
    plain_values(texts[!is.na(texts) & nzchar(texts)])
  })
  short <- names(levels)[lengths(levels) < 2]
  if (length(short)) stop("These factors need two levels or more: ", paste(short, collapse = ", "), ".", call. = FALSE)
  list(factor.names = levels, nfactors = length(levels), nlevels = unname(lengths(levels)))
}

# Turns the factors of a table into numbers, or into texts where these are no numbers.
KivoDOEPlainColumns <- function(data) {
  factors <- vapply(data, is.factor, NA)
  data[factors] <- lapply(data[factors], function(column) plain_values(as.character(column)))
  data
}

# Texts such as 0012 name something, and are no numbers. Neither are T and F.
plain_values <- function(texts) {
  values <- utils::type.convert(texts, as.is = TRUE)
  if (is.numeric(values) && !any(grepl("^0\\d", texts))) values else texts
}
