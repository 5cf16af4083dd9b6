# What the texts of a file, or of a person, stand for.

# Gives the columns of a file without types the classes that they stand for. Texts that repeat, as
# the names of groups do, become factors.
KivoFindTypes <- function(data) {
  for (position in seq_along(data)) {
    column <- data[[position]]
    if (is.character(column)) data[[position]] <- find_type(column)
    else if (inherits(column, "POSIXct") && is_midnight(column)) data[[position]] <- as.Date(column)
  }
  data
}

find_type <- function(texts) {
  values <- unique(texts)
  typed <- guess_type(values)
  if (is.character(typed)) {
    given <- values[!is.na(values) & values != ""]
    most <- settings$most_factor_levels
    if (length(values) == length(texts) || most >= 0 && length(given) > most) return(texts)
    typed <- factor(values, sort(given))
  }
  typed[match(texts, values)]
}

guess_type <- function(texts) {
  given <- texts[!is.na(texts)]
  fits <- function(pattern) {
    matches <- function(texts) all(grepl(paste0("^\\s*(", pattern, "|NA)?\\s*$"), texts, perl = TRUE))
    matches(utils::head(given, 20)) && matches(given)
  }
  if (fits("")) return(rep(NA, length(texts)))
  if (fits("TRUE|FALSE|true|false")) return(as.logical(trimws(texts)))
  # Leading zeros, and more digits than a number can hold, are the marks of an identifier.
  if (fits("[-+]?(0|[1-9]\\d{0,14})(\\.\\d*)?([eE][-+]?\\d{1,3})?|[-+]?\\.\\d+|-?Inf")) return(as.numeric(texts))
  day <- "\\d{4}-\\d\\d-\\d\\d"
  moments <- if (fits(day)) read_dates(texts) else if (fits(paste0(day, "[ T]\\d\\d:\\d\\d.*"))) read_times(texts)
  # A text such as 2024-02-30 only looks like a date.
  if (is.null(moments) || any(is.na(moments) & grepl("\\d", texts))) texts else moments
}

# Stricter than as.Date(), which would take "2024-01-05 or so".
read_dates <- function(texts) {
  texts[!grepl("^\\s*\\d{4}-\\d{1,2}-\\d{1,2}\\s*$", texts)] <- NA
  as.Date(trimws(texts), format = "%Y-%m-%d")
}

# Times that end in Z are universal; the others are times in the zone.
read_times <- function(texts, zone = "UTC") {
  if (any(grepl("Z\\s*$", texts, perl = TRUE))) zone <- "UTC"
  time <- "^\\s*\\d{4}-\\d{1,2}-\\d{1,2}([ T]\\d{1,2}:\\d\\d(:\\d\\d(\\.\\d+)?)?)?Z?\\s*$"
  texts[!grepl(time, texts, perl = TRUE)] <- NA
  # The texts stay as they are, since changing a million of them takes seconds.
  clock <- grepl(":", texts, fixed = TRUE) + grepl(":\\d\\d:", texts, perl = TRUE)
  sign <- ifelse(grepl("T", texts, fixed = TRUE), "T", " ")
  as.POSIXct(texts, format = paste0("%Y-%m-%d", sign, c("", "%H:%M", "%H:%M:%OS")[clock + 1]), tz = zone)
}

is_midnight <- function(times) {
  seconds <- unclass(times) %% 86400
  all(seconds == 0, na.rm = TRUE) && !all(is.na(times))
}

# Times as texts that read_times() takes back to the same moment.
time_texts <- function(times) {
  # format() cuts fractions off, so half a step is added.
  fine <- any(as.numeric(times) %% 1 > 1e-6, na.rm = TRUE)
  if (fine) times <- times + 0.0005
  clock <- if (fine) "%H:%M:%OS3" else "%H:%M:%S"
  universal <- isTRUE(attr(times, "tzone")[1] %in% c("UTC", "GMT"))
  format(times, if (universal) paste("%Y-%m-%d", clock) else paste0("%Y-%m-%dT", clock, "Z"), tz = "UTC")
}
