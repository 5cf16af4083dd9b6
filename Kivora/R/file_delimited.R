# Text files of columns: commas, semicolons, tabs and the like.

read_delimited <- function(file, request) {
  style <- text_style(file)
  request$csv_sep <- style$announced %||% request$csv_sep
  if (!is.null(request$csv_sep) && identical(request$csv_sep, request$delim)) {
    stop("The field separator and the decimal character must differ.")
  }
  request$skip <- if (!is.null(style$announced)) 1
  request$encoding <- style$encoding %||% request$encoding
  # Left to look for headers itself, fread() ends the session over some files with rows of different lengths.
  request$csvHeader <- request$csvHeader %||% if (names_columns(style$first, request$csv_sep)) "TRUE" else "FALSE"
  # In a file of one column, a blank line is a missing value.
  request$blank.lines.skip <- if (has_any(style$first, request$csv_sep %||% separators)) TRUE
  data <- read_whole(file, request, style$first)
  texts <- texts_in(data)
  if (is.null(request$encoding) && !all(validUTF8(texts))) {
    request$encoding <- "windows-1252"
    data <- read_whole(file, request, style$first)
  }
  first <- style$first
  if (!has_headers(first, data)) {
    # A line with far fewer fields than the others is a title. Else it holds the headers, above rows of other lengths.
    is_title <- 2 * count_fields(first, request$csv_sep %||% ",") <= ncol(data)
    if (is_title) message("The lines above the headers were left out.")
    else data <- call_fread(file, as_uneven(request, first, data))
    reading$one_way <- is_title
  }
  # fread() makes up the names that are lacking.
  made_up <- names(data) == paste0("V", seq_along(data))
  named <- !all(made_up) || startsWith(first, "V1")
  reading$kept <- c(style[c("bom", "eol", "announced")], list(
    encoding = request$encoding, csv_sep = request$csv_sep %||% find_separator(first, ncol(data)),
    csvHeader = if (named) "TRUE" else "FALSE", unnamed = names(data)[made_up], uneven = reading$uneven
  ))
  mend_quotes(data, texts)
}

separators <- c(",", "\t", "|", ";", ":", " ")

has_any <- function(text, parts) any(vapply(parts, grepl, NA, text, fixed = TRUE, useBytes = TRUE))

split_fields <- function(record, separator) {
  scan(text = record, what = "", sep = separator, quote = "\"", quiet = TRUE, na.strings = NULL)
}

count_fields <- function(record, separator) length(split_fields(record, separator))

# Headers are texts, never numbers or dates.
names_columns <- function(record, separator) {
  fields <- split_fields(record, separator %||% c(Filter(function(sign) has_any(record, sign), separators), ",")[1])
  !any(vapply(setdiff(fields, c("", "NA")), function(field) !is.character(guess_type(field)), NA))
}

# The one that divides the record into so many fields. Several blanks in a row separate as one does.
find_separator <- function(record, columns) {
  present <- Filter(function(separator) has_any(record, separator), separators)
  Find(function(separator) count_fields(record, separator) == columns, present) %||% c(present, ",")[1]
}

# What the beginning of the file tells: its first record, and how it is written. Some programs announce the
# separator in a line of its own, "sep=;".
text_style <- function(file) {
  connection <- gzfile(file, "rb")
  on.exit(close(connection))
  start <- readBin(connection, "raw", 1e6)
  starts_with <- function(...) identical(start[seq_len(...length())], as.raw(c(...)))
  utf16 <- starts_with(0xff, 0xfe) || starts_with(0xfe, 0xff)
  bom <- starts_with(0xef, 0xbb, 0xbf)
  if (bom) start <- start[-(1:3)]
  text <- if (utf16) iconv(list(start), "UTF-16", "UTF-8", sub = "") else rawToChar(start[start != 0])
  announced <- regmatches(text, regexpr("^sep=.\r?\n", text, useBytes = TRUE))
  if (length(announced)) text <- sub(announced, "", text, fixed = TRUE, useBytes = TRUE)
  list(
    encoding = if (utf16) "UTF-16", bom = bom, announced = if (length(announced)) substr(announced, 5, 5),
    eol = if (grepl("^[^\n]*\r\n", text, useBytes = TRUE)) "\r\n" else "\n", first = first_record(text)
  )
}

# A quoted header can have several lines.
first_record <- function(text) {
  record <- regexpr("^(?>[^\"\r\n]+|\"[^\"]*\")*+(?=[\r\n]|$)", text, perl = TRUE, useBytes = TRUE)
  text <- if (record > 0) regmatches(text, record) else sub("[\r\n].*", "", text, useBytes = TRUE)
  Encoding(text) <- "UTF-8"
  as_utf8(text)
}

texts_in <- function(data) {
  texts <- function(column) if (is.factor(column)) levels(column) else if (is.character(column)) unique(column)
  c(names(data), unlist(lapply(data, texts), use.names = FALSE))
}

# fread() passes over a first line that is unlike the others without a word.
has_headers <- function(record, data) {
  headers <- utils::head(grep("^V\\d+$", names(data), value = TRUE, invert = TRUE), 5)
  all(vapply(headers, grepl, NA, record, fixed = TRUE, useBytes = TRUE))
}

mend_quotes <- function(data, texts = texts_in(data)) {
  if (any(grepl("\"\"", texts, fixed = TRUE, useBytes = TRUE))) mend_with("KivoSingleQuotes", data) else data
}

# Inside quotes a quote is written twice, and fread() leaves it so.
KivoSingleQuotes <- function(data) {
  single <- function(texts) gsub("\"\"", "\"", texts, fixed = TRUE)
  names(data) <- single(names(data))
  for (i in seq_along(data)) {
    if (is.character(data[[i]])) data[[i]] <- single(data[[i]])
    else if (is.factor(data[[i]])) levels(data[[i]]) <- single(levels(data[[i]]))
  }
  data
}

read_whole <- function(file, request, first) {
  # fread() stops at a line that is longer or shorter than the others, and only warns.
  stopped <- FALSE
  data <- withCallingHandlers(call_fread(file, request), warning = function(warning) {
    said <- conditionMessage(warning)
    if (grepl("^Stopped early|^Discarded single-line footer", said)) stopped <<- TRUE
    # That is about a file which it could not read.
    else if (!startsWith(said, "Previous fread() session")) return()
    invokeRestart("muffleWarning")
  })
  if (stopped) {
    request <- as_uneven(request, first, data)
    data <- call_fread(file, request)
  }
  phones <- find_phones(data, file, request)
  if (!length(phones)) return(data)
  call_fread(file, utils::modifyList(request, list(colClasses = list(character = phones))))
}

as_uneven <- function(request, first, data) {
  request$csv_sep <- request$csv_sep %||% find_separator(first, ncol(data))
  request$uneven <- TRUE
  request
}

# Telephone numbers can begin with a plus, which a number would lose.
find_phones <- function(data, file, request) {
  long <- which(vapply(data, function(column) {
    inherits(column, "integer64") || is.integer(column) && any(column > 1e6, na.rm = TRUE)
  }, NA))
  if (!length(long)) return()
  code <- reading$code
  only_these <- utils::modifyList(request, list(select = unname(long), colClasses = "character"))
  texts <- suppressWarnings(call_fread(file, only_these))
  reading$code <- code
  names(data)[long[vapply(texts, function(column) any(startsWith(column, "+"), na.rm = TRUE), NA)]]
}

call_fread <- function(file, request) {
  encoding <- request$encoding
  reading$uneven <- isTRUE(request$uneven)
  lines <- if (identical(encoding, "UTF-16")) call("list", call("readBin", file, "raw", file.size(file)))
  else call("readLines", file, warn = FALSE)
  if (!is.null(encoding)) lines <- call("iconv", lines, encoding, "UTF-8")
  if (reading$uneven) lines <- call("KivoEvenRows", lines, request$csv_sep)
  as_text <- !is.null(encoding) || reading$uneven
  # By its first argument, fread() runs a name that no file bears any more as a command of the shell.
  read_by(call_to("data.table::fread", c(list(
    file = if (!as_text) file, text = if (as_text) lines,
    sep = request$csv_sep, dec = request$delim,
    header = request$csvHeader == "TRUE",
    na.strings = c("NA", ""), keepLeadingZeros = TRUE, data.table = FALSE
  ), request[c("skip", "blank.lines.skip", "select", "colClasses")])))
}

write_delimited <- function(data, file, request) {
  if (write_changes(data, file, request)) return()
  names(data)[names(data) %in% request$unnamed] <- ""
  separator <- request$csv_sep %||% ","
  bom <- isTRUE(request$bom)
  eol <- request$eol %||% "\n"
  announced <- !is.null(request$announced)
  if (announced) writeLines(paste0(if (bom) "\ufeff", "sep=", separator), file, eol, useBytes = TRUE)
  write_all_digits(
    data, file, request$delim %||% ".", sep = separator, eol = eol, append = announced, bom = bom && !announced,
    col.names = !identical(request$csvHeader, "FALSE")
  )
  if (!is.null(request$encoding) && !endsWith(file, ".gz")) recode(file, request$encoding)
}

# The columns' classes stand above the table.
write_csvy <- function(data, file, request) {
  data.table::fwrite(data[0, , drop = FALSE], file, yaml = TRUE)
  write_all_digits(data, file, append = TRUE)
}

# By itself, fwrite() writes no more than 15 digits, and a text "NA" that comes back as a missing value.
write_all_digits <- function(data, file, decimal = ".", ...) {
  long <- which(vapply(data, has_more_digits, NA))
  data[long] <- lapply(data[long], function(column) sub(".", decimal, as_texts(column), fixed = TRUE))
  quote <- if (any(vapply(data, has_text, NA, "NA"))) TRUE else "auto"
  data.table::fwrite(data, file, dec = decimal, quote = quote, scipen = 15, ...)
}

has_text <- function(column, text) {
  if (is.factor(column)) text %in% levels(column) else is.character(column) && text %in% column
}

# Leaves the file in UTF-8 when the encoding lacks one of its characters.
recode <- function(file, encoding) {
  recoded <- iconv(list(readBin(file, "raw", file.size(file))), "UTF-8", encoding, toRaw = TRUE)[[1]]
  if (!is.null(recoded)) writeBin(recoded, file)
}
