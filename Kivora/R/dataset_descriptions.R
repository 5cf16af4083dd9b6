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

# Much of R drops what is known of a column where it chooses or joins rows, such as data[rows, ] and rbind(), and hands it
# on to what it computes from one, such as 1000 * weight. So what code has made is compared with the frames that it read.
describe_made <- function(names, sources) {
  known <- unlist(unname(lapply(sources, as.list)), recursive = FALSE)
  headers <- unlist(unname(lapply(sources, attr, "headers", exact = TRUE)))
  described <- Filter(is_described, known)
  if (!length(described) && !length(headers)) return(invisible())
  for (name in names) {
    data <- describe_columns(get_dataset(name), known, described)
    put_dataset(name, with_headers(data, headers[!duplicated(names(headers))]))
  }
}

# `known` are the columns that were read, `described` those of them of which something is known.
describe_columns <- function(data, known, described) {
  before <- described[match(names(data), names(described))]
  is_new <- !names(data) %in% names(known)
  gone <- described[!names(described) %in% names(data)]
  can_differ <- vapply(data, is_described, NA) | !vapply(before, is.null, NA) | is_new & length(gone) > 1
  changed <- which(can_differ)[!mapply(identical, as.list(data)[can_differ], before[can_differ])]
  if (!length(changed)) return(data)
  labels <- vapply(described, label_of, "")
  in_place <- rows_have_stayed(data, known)
  replace_columns(data, changed, lapply(changed, function(i) {
    column <- data[[i]]
    if (is_new[i] && is_described(column)) return(describe_computed(column, described[labels == label_of(column)]))
    if (!is_described(column)) {
      column <- describe_again(column, before[[i]], known[names(known) == names(data)[i]], gone)
    }
    # A variable that keeps its name keeps its label.
    if (!in_place || codes_hold(column, before[[i]])) column else with_traits(column, NULL, c("codes", "reasons"))
  }))
}

# Some column is as it was then, and tells the rows apart.
rows_have_stayed <- function(data, known) {
  before <- known[match(names(data), names(known))]
  stays <- function(i) identical(data[[i]], before[[i]]) && length(unique(utils::head(data[[i]], 1000))) > 1
  !is.na(Position(stays, seq_along(data)))
}

# For a column that has lost its description: `before` is the one that had it, `namesakes` are all that are called so.
describe_again <- function(column, before, namesakes, gone) {
  if (is.null(before)) return(with_common_codes(column, gone))
  if (!identical(class(column), class(before))) return(column)
  if (is.factor(column)) return(if (any(levels(column) %in% levels(before))) with_traits(column, before) else column)
  values <- unlist(lapply(namesakes, as.vector), use.names = FALSE)
  if (all(some_values(column) %in% values)) with_traits(column, before) else column
}

# Answers to several questions with the same codes may have come together in one variable.
with_common_codes <- function(column, gone) {
  gone <- Filter(function(source) identical(class(source), class(column)), unname(gone))
  scales <- unique(lapply(gone, attr, "codes", exact = TRUE))
  if (length(gone) < 2 || length(scales) != 1) return(column)
  known <- unlist(lapply(gone, function(source) if (is.factor(source)) levels(source) else as.vector(source)))
  if (all(some_values(column) %in% known)) structure(column, codes = scales[[1]]) else column
}

# What was said of a column isn't true of what was computed from it.
describe_computed <- function(column, sources) {
  # What is said of so many holds for more than one column's values.
  if (!is.numeric(column) || length(sources) > 50) return(column)
  sources <- Filter(is.numeric, sources)
  if (!length(sources)) return(column)
  if (any(vapply(sources, share_kept, 0, column) == 1)) column else with_traits(column, NULL)
}

# Whether numbers with codes are still those that the codes were for: 6 - answer turns the scale round.
codes_hold <- function(column, before) {
  if (!is.numeric(column) || !is.numeric(before) || length(column) != length(before)) return(TRUE)
  coded <- before %in% attr(before, "codes", exact = TRUE)
  if (!any(coded)) coded <- !coded
  !isFALSE(mean(bare_values(column)[coded] == bare_values(before)[coded], na.rm = TRUE) > 0.5)
}

bare_values <- function(column) as.vector(unclass(column))

# How many of the column's values are those of before: in the same rows or, where these are others, anywhere.
share_kept <- function(column, before) {
  now <- bare_values(column)
  then <- bare_values(before)
  in_place <- length(now) == length(then)
  share <- mean(if (in_place) now == then else some_values(now) %in% then, na.rm = TRUE)
  # Sorted rows hold the same values elsewhere.
  if (is.nan(share) || in_place && share < 1 && identical(sort(now), sort(then))) 1 else share
}

some_values <- function(column) {
  values <- column[!is.na(column)]
  values[unique(round(seq(1, length(values), length.out = min(length(values), 20))))]
}

# Joins and the like drop the names of rows, and the grid never shows them. Gives what to say about it, unless the names are
# a variable now, or the columns are the same: then somebody has meant it.
row_names_lost <- function(names, sources) {
  are_named <- function(data) !only_numbered(attr(data, "row.names"))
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
