# Gnumeric gives its formats numbers that mean dates to other programs, or that mean nothing to them. Shares would be
# read as dates, and dates as numbers.

#' @rdname KivoEvenRows
# Where the formats go by what they say already, it is the path of the file itself.
KivoRenumberFormats <- function(file) renumber_formats(file) %||% file

renumber_formats <- function(file) {
  part <- "xl/styles.xml"
  if (true_type(file) != "XLSX" || !part %in% utils::unzip(file, list = TRUE)$Name) return()
  folder <- tempfile("workbook-")
  on.exit(unlink(folder, recursive = TRUE))
  utils::unzip(file, part, exdir = folder)
  xml <- part_text(folder, part)
  formats <- list_elements(xml, "numFmts", "numFmt")
  ids <- as.integer(attribute(formats, "numFmtId"))
  wrong <- ids[ids < 164 & shows_moments(ids, NA) != shows_moments(ids, attribute(formats, "formatCode"))]
  if (!length(wrong)) return()
  label <- function(id) sprintf("numFmtId=\"%d\"", id)
  for (id in wrong) xml <- gsub(label(id), label(id + 1000L), xml, fixed = TRUE)
  unpack_workbook(file, folder)
  change_part(xml, folder, part)
  copy <- tempfile(fileext = ".xlsx")
  pack_workbook(folder, copy)
  copy
}
