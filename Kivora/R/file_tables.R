# Readers and writers of formats that hold one table among other things.

sheet_names <- function(file) readxl::excel_sheets(file)

read_sheet <- function(file, request) {
  # A column's type comes from all of its cells: a text far down must not become a missing value.
  read_with("readxl::read_excel", file, sheet = request$wsName, guess_max = 1048576, .name_repair = "minimal")
}

# A workbook that the dataset came from keeps its looks: only the cells change.
write_workbook <- function(data, file, request) {
  if (nrow(data) >= 1048576) stop("A worksheet has room for 1,048,575 rows of data.")
  # Its calendar begins in 1900.
  early <- vapply(data, function(column) {
    inherits(column, c("Date", "POSIXct")) && any(as.Date(column) < as.Date("1900-03-01"), na.rm = TRUE)
  }, NA)
  data[early] <- lapply(data[early], as_texts)
  sheet <- request$wsName
  if (is.null(request$file_path)) return(openxlsx::write.xlsx(data, file, sheetName = sheet))
  workbook <- openxlsx::loadWorkbook(request$file_path)
  old <- openxlsx::read.xlsx(workbook, sheet, colNames = FALSE, skipEmptyRows = FALSE, skipEmptyCols = FALSE)
  openxlsx::deleteData(workbook, sheet, seq_along(old), seq_len(nrow(old)), gridExpand = TRUE)
  openxlsx::writeData(workbook, sheet, data)
  openxlsx::saveWorkbook(workbook, file)
}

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
