# Files of the statistics packages SPSS, Stata and SAS.

# In these files a text is never missing, only empty.
read_statistics <- function(reader, file, encoding = NULL) {
  data <- read_with(reader, file, encoding = encoding)
  if ("" %in% texts_in(data)) mend_with("KivoEmptyToMissing", data) else data
}

KivoEmptyToMissing <- function(data) {
  texts <- vapply(data, is.character, NA)
  data[texts] <- lapply(data[texts], function(column) replace(column, column == "", NA))
  data
}

read_spss <- function(file, request) {
  data <- read_statistics("haven::read_sav", file, request$encoding)
  # Values that the file declares as missing are plain missing values here.
  columns <- haven::read_sav(file, encoding = request$encoding, user_na = TRUE, n_max = 0)
  reading$one_way <- any(vapply(columns, inherits, NA, "haven_labelled_spss"))
  bytes <- readBin(file, "raw", file.size(file))
  measures <- c("nominal", "ordinal", "scale")[as.integer(bytes[place_measures(bytes, columns)])]
  for (i in which(!is.na(measures))) attr(data[[i]], "measure") <- measures[i]
  data
}

# haven knows no measures. They stand in a record that begins with the numbers 7, 11 and 4: three numbers for each
# variable, and for each part of a text that is longer than 255 bytes.
place_measures <- function(bytes, columns) {
  number <- function(at) readBin(bytes[at + 0:3], "integer", endian = "little")
  start <- grepRaw(writeBin(c(7L, 11L, 4L), raw(), endian = "little"), bytes, fixed = TRUE)
  parts <- vapply(columns, function(column) {
    width <- text_width(column)
    if (width > 255) ceiling(width / 252) else 1
  }, 0)
  if (length(start) && number(start + 12) == 3 * sum(parts)) start + 16 + 12 * (cumsum(parts) - parts)
}

text_width <- function(column) {
  format <- attr(column, "format.spss", TRUE)
  if (is.character(column) && length(format)) as.numeric(sub("^A", "", format)) else 0
}

write_spss <- function(data, file, compress = "byte") {
  haven::write_sav(without_reasons(data), file, compress)
  bytes <- readBin(file, "raw", file.size(file))
  codes <- c(nominal = 1, logical = 1, string = 1, ordinal = 2, scale = 3, date = 3)
  measures <- vapply(data, attr, "", "measure")
  place <- place_measures(bytes, haven::read_sav(file, n_max = 0))
  if (length(place)) writeBin(replace(bytes, place, as.raw(codes[measures])), file)
}

# Only Stata tells several reasons for missing values apart.
without_reasons <- function(data) {
  for (i in which(vapply(data, is.double, NA))) {
    data[[i]][is.na(data[[i]])] <- NA
    attr(data[[i]], "labels") <- Filter(Negate(is.na), attr(data[[i]], "labels", TRUE))
  }
  data
}

read_stata <- function(file, request) {
  data <- read_statistics("haven::read_dta", file, request$encoding)
  # Where codes become groups, the reasons for missing values are lost.
  reading$one_way <- any(vapply(data, function(column) {
    inherits(column, "haven_labelled") && any(haven::is_tagged_na(column)) && !is.double(plain_column(column))
  }, NA))
  has_periods <- any(lengths(lapply(data, months_each)))
  if (has_periods) mend_with("KivoStataPeriods", data) else data
}

# Stata counts months, quarters and half-years from 1960. Here they are the dates on which they begin.
KivoStataPeriods <- function(data) {
  data[] <- lapply(data, function(column) {
    each <- months_each(column)
    if (is.null(each)) return(column)
    months <- each * as.vector(column)
    begins <- sprintf("%d-%02d-01", as.integer(1960 + months %/% 12), as.integer(months %% 12 + 1))
    structure(as.Date(begins, "%Y-%m-%d"), label = attr(column, "label"), format.stata = attr(column, "format.stata"))
  })
  data
}

months_each <- function(column) {
  format <- attr(column, "format.stata", TRUE) %||% ""
  list(tm = 1, tq = 3, th = 6)[[substr(sub("^%-?", "", format), 1, 2)]]
}

write_stata <- function(data, file, request) {
  data[] <- lapply(data, as_stata_periods)
  # By itself, haven would take a frame's `labels` for its label.
  haven::write_dta(data, file, label = attr(data, "label", TRUE))
}

# A date that is no beginning has been typed here: the variable then goes on as one of days.
as_stata_periods <- function(column) {
  each <- months_each(column)
  if (!inherits(column, "Date") || is.null(each)) return(column)
  day <- as.POSIXlt(column)
  periods <- (12 * (day$year - 60) + day$mon) / each
  if (any(day$mday != 1 | periods %% 1 != 0, na.rm = TRUE)) attr(column, "format.stata") <- NULL
  else column <- structure(periods, label = attr(column, "label"), format.stata = attr(column, "format.stata"))
  column
}

read_sas <- function(file, request) read_statistics("haven::read_sas", file, request$encoding)

write_sas <- function(data, file, request) suppressWarnings(haven::write_sas(without_reasons(data), file))

# Version 5 of the transport format is the one that all other programs read.
read_transport <- function(file, request) {
  start <- readBin(file, "raw", 440)
  start <- rawToChar(replace(start, start == 0, charToRaw(" ")))
  version <- if (grepl("LIBV8", start)) 8 else 5
  reading$kept <- list(version = version, table = trimws(substr(start, 409, if (version == 8) 440 else 416)))
  read_statistics("haven::read_xpt", file)
}

write_transport <- function(data, file, request) {
  version <- request$version %||% 8
  if (version == 5) names(data) <- shorten_names(names(data), 8)
  haven::write_xpt(without_reasons(data), file, version, request$table %||% "dataset", attr(data, "label", TRUE))
}
