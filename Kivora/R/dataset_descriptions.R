# What is known of a column stands on the column, as attributes, so that it goes wherever the column goes:
#   label, measure, weight, display_width, alignment and the formats, as statistics packages have them
#   codes    the codes behind the values, by their labels
#   reasons  where the kinds of its missing values are kept (see file_missing_kinds.R)
# What its file calls the columns is the frame's attribute "headers", so that no figures are printed with it.
column_traits <- c(
  "label", "format.spss", "format.stata", "format.sas", "display_width", "alignment", "measure", "weight",
  "codes", "reasons"
)

with_traits <- function(column, source, traits = column_traits) {
  for (trait in traits) attr(column, trait) <- attr(source, trait, exact = TRUE)
  column
}

label_of <- function(column) toString(attr(column, "label", exact = TRUE))

# R itself takes minutes for tens of thousands of columns.
replace_columns <- function(data, places, columns) {
  classes <- oldClass(data)
  data <- unclass(data)
  data[places] <- columns
  structure(data, class = classes)
}

change_columns <- function(data, change) replace_columns(data, seq_along(data), lapply(as.list(data), change))

is_described <- function(column) any(column_traits %in% names(attributes(column)))

with_headers <- function(data, headers) {
  known <- attr(data, "headers", exact = TRUE)
  all <- c(headers, known[setdiff(names(known), names(headers))])
  all <- all[names(all) %in% names(data) & all != names(all)]
  attr(data, "headers") <- if (length(all)) all
  data
}

# Names of variables as the file of the dataset has them: 2000 for X2000. Other texts stay.
KivoHeaders <- function(names, data) {
  headers <- attr(data, "headers", exact = TRUE)[names]
  unname(ifelse(is.na(headers), names, headers))
}

some_values <- function(column) {
  values <- column[!is.na(column)]
  values[unique(round(seq(1, length(values), length.out = min(length(values), 20))))]
}

# Joins and the like drop the names of rows, and the grid never shows them. Gives what to say about it, unless the names are
# a variable now, or the columns are the same: then somebody has meant it.
row_names_lost <- function(names, sources) {
  # Joined and repeated rows have texts such as "7.1".
  are_named <- function(data) !all(grepl("^[0-9.]+$", utils::head(attr(data, "row.names"), 100)))
  named <- Filter(are_named, sources)
  unlist(lapply(Filter(function(name) !are_named(get_dataset(name)), names), function(name) {
    data <- get_dataset(name)
    from <- Find(function(source) {
      shared <- sum(names(named[[source]]) %in% names(data))
      first <- row.names(named[[source]])[1]
      is_variable <- any(vapply(data, function(column) is.character(column) && first %in% column, NA))
      shared > 0 && shared < length(data) && nrow(data) >= nrow(named[[source]]) && !is_variable
    }, names(named))
    if (length(from)) paste0(
      name, " has no names of rows, such as \"", row.names(named[[from]])[1], "\" in ", from,
      ". To keep them, make them a variable first: ", from, "$name <- row.names(", from, ")\n"
    )
  }))
}
