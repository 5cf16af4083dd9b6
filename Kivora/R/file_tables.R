# Readers and writers of formats that hold one table among other things.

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

# Values that the file declares as missing are plain missing values here.
read_spss <- function(file, request) {
  data <- read_statistics("haven::read_sav", file, request$encoding)
  columns <- haven::read_sav(file, encoding = request$encoding, user_na = TRUE, n_max = 0)
  reading$one_way <- any(vapply(columns, inherits, NA, "haven_labelled_spss"))
  data
}

write_dbf <- function(data, file, request) {
  # foreign looks for the longest text, and finds none where all are missing.
  empty <- vapply(data, function(column) is.character(column) && all(is.na(column)), NA)
  data[empty] <- ""
  foreign::write.dbf(data, file)
}

# Only a plain list of records is written back as it was.
read_json <- function(file, request) {
  data <- read_with("jsonlite::fromJSON", file, flatten = TRUE)
  reading$one_way <- !is.data.frame(data) || any(grepl(".", names(data), fixed = TRUE), vapply(data, is.list, NA))
  data
}

# A file lists either columns or records.
read_yaml <- function(file, request) {
  value <- read_with("yaml::read_yaml", file)
  if (!is.null(names(value))) return(value)
  read_with("data.table::rbindlist", call("lapply", reading$code, quote(as.list)), fill = TRUE)
}
