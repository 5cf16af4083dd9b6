# What the formats of a workbook's cells say of its numbers, and readxl doesn't know.

#' @rdname KivoEvenRows
# Gnumeric gives its formats numbers that mean dates to other programs, or that mean nothing to them. Shares would be
# read as dates, and dates as numbers. Where all is well, it is the path of the file itself.
KivoRenumberFormats <- function(file) {
  xml <- archived_text(file, styles_part)
  formats <- list_elements(xml, "numFmts", "numFmt")
  ids <- as.integer(attribute(formats, "numFmtId"))
  wrong <- ids[ids < 164 & shows_moments(ids, NA) != shows_moments(ids, attribute(formats, "formatCode"))]
  book <- archived_text(file, book_part)
  # Where days are counted from 1904, it knows only a "1" for a yes, and the dates would come out four years early.
  is_late <- grepl("date1904=\"true\"", book, fixed = TRUE)
  if (!length(wrong) && !is_late) return(file)
  label <- function(id) sprintf("numFmtId=\"%d\"", id)
  for (id in wrong) xml <- gsub(label(id), label(id + 1000L), xml, fixed = TRUE)
  changed_copy(file, function(folder) {
    if (length(wrong)) change_part(xml, folder, styles_part)
    if (is_late) change_part(sub("date1904=\"true\"", "date1904=\"1\"", book, fixed = TRUE), folder, book_part)
  })
}

# Postcodes may be numbers whose format gives them all their digits. Here they are texts then.
keep_zeros <- function(file) {
  digits <- style_digits(file)
  styles <- which(digits > 0)
  if (!length(styles)) return(file)
  # In large sheets each search takes a second. So one finds all shorter numbers, and marks them with their style.
  value <- "[^>/]*>\\s*(?:<_f\\b[^<]*(?:</_f>)?\\s*)?<_v>"
  short <- sprintf("(%d)(?=\"%s\\d{1,%d}<)", styles - 1L, value, digits[styles] - 1)
  cell <- paste0("(<_c\\s(?![^>]*\\st=)[^>]*\\bs=\"(?|", paste(short, collapse = "|"), ")\")(", value, ")")
  cell <- gsub("_", "(?:\\w+:)?", cell, fixed = TRUE)
  changed_copy(file, function(folder) {
    for (part in list.files(folder, "^sheet\\d+[.]xml$", recursive = TRUE)) {
      # Numbers are the cells without a type.
      xml <- gsub(" t=\"n\"", "", part_text(folder, part), fixed = TRUE)
      xml <- gsub(cell, paste0("\\1 t=\"str\"\\3\001\\2\001", strrep("0", max(digits))), xml, perl = TRUE, useBytes = TRUE)
      for (style in styles) {
        mark <- sprintf("\001%d\0010+(?=\\d{%d}<)", style - 1L, digits[style])
        xml <- gsub(mark, "", xml, perl = TRUE, useBytes = TRUE)
      }
      Encoding(xml) <- "UTF-8"
      change_part(xml, folder, part)
    }
  })
}

# How many digits the numbers of each style have at least, where these show nothing else. With two, they are hours or months
# rather than codes.
style_digits <- function(file) {
  xml <- archived_text(file, styles_part)
  formats <- list_elements(xml, "numFmts", "numFmt")
  codes <- setNames(attribute(formats, "formatCode"), attribute(formats, "numFmtId"))
  shown_digits(codes[attribute(list_elements(xml, "cellXfs", "xf"), "numFmtId")])
}

shown_digits <- function(codes) {
  bare <- gsub("\\[[^]]*\\]|;.*", "", codes)
  ifelse(grepl("^000+$", bare), nchar(bare), 0)
}

styles_part <- "xl/styles.xml"
book_part <- "xl/workbook.xml"
