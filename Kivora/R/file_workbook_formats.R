# Gnumeric gives its formats numbers that mean dates to other programs, or that mean nothing to them. Shares would be
# read as dates, and dates as numbers.

# Gives the path of a copy in which formats go by what they say, or that of the file where they do already.
KivoRenumberFormats <- function(file) renumber_formats(file) %||% file

renumber_formats <- function(file) {
  type <- true_type(file)
  copy <- tempfile(fileext = paste0(".", tolower(type)))
  if (if (type == "XLS") renumber_records(file, copy) else renumber_styles(file, copy)) copy
}

misleads <- function(ids, codes) ids < 164 & shows_moments(ids, NA) != shows_moments(ids, codes)

renumber_styles <- function(file, copy) {
  part <- "xl/styles.xml"
  if (!part %in% utils::unzip(file, list = TRUE)$Name) return(FALSE)
  folder <- tempfile("workbook-")
  on.exit(unlink(folder, recursive = TRUE))
  utils::unzip(file, part, exdir = folder)
  xml <- part_text(folder, part)
  formats <- list_elements(xml, "numFmts", "numFmt")
  ids <- as.integer(attribute(formats, "numFmtId"))
  wrong <- ids[misleads(ids, attribute(formats, "formatCode"))]
  if (!length(wrong)) return(FALSE)
  label <- function(id) sprintf("numFmtId=\"%d\"", id)
  for (id in wrong) xml <- gsub(label(id), label(id + 1000L), xml, fixed = TRUE)
  unpack_workbook(file, folder)
  change_part(xml, folder, part)
  pack_workbook(folder, copy)
  TRUE
}

# An older workbook begins with records: two bytes for the kind, two for the length, then the contents.
renumber_records <- function(file, copy) {
  bytes <- readBin(file, "raw", file.size(file))
  number <- function(at) little_endian(bytes[at + 0:1])
  at <- grepRaw(as.raw(c(9, 8, 16, 0)), bytes)
  places <- integer()
  wrong <- integer()
  while (length(at) && at + 24 < length(bytes) && number(at) != 10) {
    end <- at + 3 + number(at + 2)
    if (number(at) == 0x41e) {
      code <- bytes[(at + 9):min(end, length(bytes))]
      if (misleads(number(at + 4), rawToChar(code[code != 0]))) wrong <- c(wrong, number(at + 4))
      places <- c(places, at + 4)
    } else if (number(at) == 0xe0) places <- c(places, at + 6)
    at <- end + 1
  }
  places <- places[as.integer(bytes[places]) %in% wrong & bytes[places + 1] == 0]
  if (!length(places)) return(FALSE)
  bytes[places] <- as.raw(as.integer(bytes[places]) + 170L)
  writeBin(bytes, copy)
  TRUE
}
