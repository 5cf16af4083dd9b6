# Files of the statistics packages Stata and SAS, and what they share with those of SPSS.

# In these files a text is never missing, only empty.
read_statistics <- function(reader, file, encoding = NULL) {
  data <- read_with(reader, file, encoding = encoding)
  # haven doesn't write these remarks.
  reading$one_way <- length(attr(data, "notes")) > 0
  if ("" %in% texts_in(data)) mend_with("KivoEmptyToMissing", data) else data
}

KivoEmptyToMissing <- function(data) {
  texts <- vapply(data, is.character, NA)
  data[texts] <- lapply(data[texts], function(column) replace(column, column == "", NA))
  data
}

# Only Stata tells several reasons for missing values apart.
without_reasons <- function(data) {
  for (i in which(vapply(data, is.double, NA))) {
    data[[i]][is.na(unclass(data[[i]]))] <- NA
    attr(data[[i]], "labels") <- Filter(Negate(is.na), attr(data[[i]], "labels", TRUE))
  }
  data
}

read_stata <- function(file, request) {
  data <- read_statistics("haven::read_dta", file, request$encoding)
  reading$kept <- list(version = stata_version(file))
  reading$kinds <- lapply(data, function(column) {
    if (is.double(column) && anyNA(column) && any(haven::is_tagged_na(column))) column
  })
  has_periods <- any(lengths(lapply(data, months_each)))
  if (has_periods) mend_with("KivoStataPeriods", data) else data
}

# The first version of Stata that can read the file, if haven can write for it.
stata_version <- function(file) {
  start <- readBin(file, "raw", 40)
  is_tagged <- start[1] == charToRaw("<")
  release <- as.integer(if (is_tagged) sub(".*<release>(\\d+).*", "\\1", rawToChar(start)) else start[1])
  c(8, 10, 12, 13, 14, 15)[findInterval(release, c(0, 114, 115, 117, 118, 119))]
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
  data <- restore_missing(data, request, "DTA")
  # By itself, haven would take a frame's `labels` for its label.
  write <- function(version) haven::write_dta(data, file, version, attr(data, "label", TRUE))
  labels <- lapply(data, function(column) c(attr(column, "label", TRUE), names(attr(column, "labels", TRUE))))
  is_plain <- !anyNA(iconv(stats::na.omit(c(texts_in(data), unlist(labels))), "UTF-8", "ASCII"))
  # Older versions of Stata know neither all letters nor long texts.
  tryCatch(write(if (is_plain) request$version %||% 14 else 14), error = function(problem) write(14))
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

# A transport file begins with three lines of 80 bytes; then come its tables. By itself, haven takes the second table for
# more rows of the first.
find_transport <- function(file) {
  bytes <- readBin(file, "raw", file.size(file))
  starts <- grepRaw("HEADER RECORD*******MEMB", bytes, fixed = TRUE, all = TRUE)
  # Version 5 of the format is the one that all other programs read.
  version <- if (length(grepRaw("LIBV8", bytes[1:80], fixed = TRUE))) 8 else 5
  name_width <- if (version == 8) 32 else 8
  names <- vapply(starts, function(start) trimws(rawToChar(bytes[start + 167 + seq_len(name_width)])), "")
  list(bytes = bytes, starts = starts, names = names, version = version)
}

transport_tables <- function(file) find_transport(file)$names

# Gives the path of a copy that holds one table only.
KivoTransportTable <- function(file, table) {
  found <- find_transport(file)
  position <- match(table, found$names)
  end <- c(found$starts[-1] - 1, length(found$bytes))[position]
  copy <- tempfile(fileext = ".xpt")
  writeBin(found$bytes[c(1:240, found$starts[position]:end)], copy)
  copy
}

read_transport <- function(file, request) {
  found <- find_transport(file)
  reading$kept <- list(version = found$version, table = request$wsName)
  several <- length(found$names) > 1
  read_statistics("haven::read_xpt", if (several) call("KivoTransportTable", file, request$wsName) else file)
}

write_transport <- function(data, file, request) {
  version <- request$version %||% 8
  if (version == 5) names(data) <- shorten_names(names(data), 8)
  haven::write_xpt(without_reasons(data), file, version, request$table %||% "dataset", attr(data, "label", TRUE))
}
