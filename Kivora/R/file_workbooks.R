# Excel workbooks.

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
