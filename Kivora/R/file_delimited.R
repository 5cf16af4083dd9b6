# Text files of columns: commas, semicolons, tabs and the like.

read_delimited <- function(file, request) {
  if (!is.null(request$csv_sep) && identical(request$csv_sep, request$delim)) {
    stop("The field separator and the decimal character must differ.")
  }
  mark <- readBin(file, "raw", 3)
  encoding <- if (is_utf16(mark)) "UTF-16" else request$encoding
  data <- read_whole(file, request, encoding)
  texts <- texts_in(data)
  if (is.null(encoding) && !all(validUTF8(texts))) {
    encoding <- "windows-1252"
    data <- read_whole(file, request, encoding)
  }
  first <- if (identical(request$csvHeader, "TRUE") && !is_utf16(mark)) first_line(file, encoding)
  if (!is.null(first) && !has_headers(first, data)) {
    # A line with more fields than the others is a row of headers all the same; one with fewer is a title.
    longer <- length(strsplit(first, request$csv_sep %||% ",", fixed = TRUE)[[1]]) > ncol(data)
    if (longer) data <- call_fread(file, request, encoding, fill = TRUE)
    else message("The lines above the headers were left out.")
    reading$one_way <- !longer
  }
  reading$kept <- list(encoding = encoding, bom = identical(mark, as.raw(c(0xef, 0xbb, 0xbf))))
  mend_quotes(data, texts)
}

is_utf16 <- function(mark) {
  length(mark) > 1 && (all(mark[1:2] == c(0xff, 0xfe)) || all(mark[1:2] == c(0xfe, 0xff)))
}

texts_in <- function(data) {
  c(names(data), unlist(lapply(Filter(is.character, data), unique), use.names = FALSE))
}

first_line <- function(file, encoding) {
  iconv(readLines(file, 1, warn = FALSE), encoding %||% "UTF-8", "UTF-8", sub = "")
}

# fread() passes over a first line that is unlike the others without a word.
has_headers <- function(line, data) {
  headers <- utils::head(grep("^V\\d+$", names(data), value = TRUE, invert = TRUE), 5)
  all(vapply(headers, grepl, NA, line, fixed = TRUE, useBytes = TRUE))
}

mend_quotes <- function(data, texts = texts_in(data)) {
  if (any(grepl("\"\"", texts, fixed = TRUE, useBytes = TRUE))) mend_with("KivoSingleQuotes", data) else data
}

# Inside quotes a quote is written twice, and fread() leaves it so.
KivoSingleQuotes <- function(data) {
  single <- function(texts) gsub("\"\"", "\"", texts, fixed = TRUE)
  names(data) <- single(names(data))
  texts <- vapply(data, is.character, NA)
  data[texts] <- lapply(data[texts], single)
  data
}

# fread() stops at a line that is longer or shorter than the others, and only warns.
read_whole <- function(file, request, encoding) {
  read <- function(...) {
    withCallingHandlers(call_fread(file, request, encoding, ...), warning = function(warning) {
      if (grepl("^Stopped early|^Discarded single-line footer", conditionMessage(warning))) {
        stop(structure(class = c("uneven", "error", "condition"), unclass(warning)))
      }
    })
  }
  tryCatch(read(), uneven = function(problem) read(fill = TRUE, blank.lines.skip = TRUE))
}

call_fread <- function(file, request, encoding, ...) {
  lines <- if (identical(encoding, "UTF-16")) call("list", call("readBin", file, "raw", file.size(file)))
  else call("readLines", file)
  # By its first argument, fread() runs a name that no file bears any more as a command of the shell.
  read_by(call_to("data.table::fread", list(
    file = if (is.null(encoding)) file,
    text = if (!is.null(encoding)) call("iconv", lines, encoding, "UTF-8"),
    sep = request$csv_sep, dec = request$delim,
    header = if (!is.null(request$csvHeader)) request$csvHeader == "TRUE",
    na.strings = c("NA", ""), keepLeadingZeros = TRUE, data.table = FALSE, ...
  )))
}

write_delimited <- function(data, file, request) {
  # An unquoted NA would come back as a missing value.
  quoted <- any(vapply(data, function(column) is.character(column) && "NA" %in% column, NA))
  data.table::fwrite(
    data, file,
    sep = request$csv_sep %||% ",", dec = request$delim %||% ".", col.names = !identical(request$csvHeader, "FALSE"),
    quote = if (quoted) TRUE else "auto", bom = isTRUE(request$bom), scipen = 15
  )
  if (!is.null(request$encoding) && !endsWith(file, ".gz")) recode(file, request$encoding)
}

# Leaves the file in UTF-8 when the encoding lacks one of its characters.
recode <- function(file, encoding) {
  recoded <- iconv(list(readBin(file, "raw", file.size(file))), "UTF-8", encoding, toRaw = TRUE)[[1]]
  if (!is.null(recoded)) writeBin(recoded, file)
}
