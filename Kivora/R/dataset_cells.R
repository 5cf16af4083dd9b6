# How the grid writes the values of a column, and how it reads what a person types there.
# Missing values stay NA; `missing_text()` says how they are shown.

cell_texts <- function(x) UseMethod("cell_texts")

cell_texts.default <- function(x) {
  # Some classes have a text for no value at all.
  texts <- trimws(format(x))[seq_along(x)]
  texts[is.na(x)] <- NA
  texts
}

cell_texts.character <- function(x) as_utf8(as.vector(x))

cell_texts.factor <- function(x) as_utf8(levels(x))[x]

cell_texts.logical <- function(x) as.character(x)

# as.character() would write 100000 as 1e+05.
cell_texts.integer <- function(x) {
  texts <- sprintf("%d", x)
  texts[is.na(x)] <- NA
  texts
}

cell_texts.numeric <- function(x) {
  texts <- sprintf("%.15g", x)
  large <- which(abs(x) >= 1e15 & abs(x) < 2^53)
  texts[large] <- sprintf("%.0f", x[large])
  texts[is.na(x) & !is.nan(x)] <- NA
  texts
}

# format() cuts parts of seconds off.
cell_texts.POSIXct <- function(x) if (second_digits(x)) time_texts(x) else cell_texts.default(x)

# As numbers they would be the seconds beside their longer units, or without the day on which they begin.
cell_texts.Period <- function(x) cell_texts.default(x)

cell_texts.Interval <- function(x) cell_texts.default(x)

cell_texts.difftime <- function(x) {
  if (inherits(x, "hms")) cell_texts.default(x) else cell_texts.numeric(as.numeric(x))
}

cell_texts.list <- function(x) {
  vapply(x, function(value) {
    if (is.null(value)) return(NA_character_)
    if (!is.atomic(value)) return(paste0("<", class(value)[1], ">"))
    toString(value, width = 200)
  }, "", USE.NAMES = FALSE)
}

missing_text <- function(x) if (holds_texts(x)) "<NA>" else "NA"

# The value that a typed text means in this column; NA when it means none there.
typed_value <- function(column, text) UseMethod("typed_value")

typed_value.default <- function(column, text) NA

typed_value.character <- function(column, text) text

typed_value.factor <- function(column, text) if (text %in% levels(column)) text else NA

typed_value.logical <- function(column, text) as.logical(trimws(text))

typed_value.numeric <- function(column, text) exact_numbers(text)

# A column of whole numbers may take a fraction: to the person both are numbers.
typed_value.integer <- function(column, text) {
  number <- typed_value.numeric(column, text)
  whole <- !is.na(number) && number == trunc(number) && abs(number) <= .Machine$integer.max
  if (whole) as.integer(number) else number
}

typed_value.hms <- function(column, text) {
  if (!grepl("^\\s*\\d+:[0-5]\\d(:[0-5]\\d([.]\\d+)?)?\\s*$", text)) return(NA)
  parts <- as.numeric(strsplit(text, ":", fixed = TRUE)[[1]])
  hms::as_hms(sum(parts * c(3600, 60, 1)[seq_along(parts)]))
}

typed_value.Date <- function(column, text) read_dates(year_first(text))

typed_value.POSIXct <- function(column, text) {
  zone <- attr(column, "tzone")
  read_times(year_first(text), if (is.null(zone)) "" else zone[1])
}

# Between points, the day comes first everywhere.
year_first <- function(text) sub("^\\s*(\\d{1,2})\\.(\\d{1,2})\\.(\\d{4})", "\\3-\\2-\\1", text)
