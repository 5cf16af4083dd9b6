# The texts in datasets: in columns of texts, and in factors as their levels.

holds_texts <- function(column) is.character(column) || is.factor(column)

# Each of them once; levels also where no row has them.
known_texts <- function(column) {
  texts <- if (is.factor(column)) levels(column) else if (is.character(column)) unique(as.character(column))
  texts[!is.na(texts)]
}

# Those of a whole table: its names, its levels and its values.
texts_in <- function(data) c(names(data), unlist(lapply(data, known_texts), use.names = FALSE))

# Changes the values and levels that are texts.
change_texts <- function(data, change) {
  change_columns(data, function(column) {
    if (is.character(column)) column <- change(column)
    else if (is.factor(column)) levels(column) <- change(levels(column))
    column
  })
}

# R reads files without asking for their encoding. What can't be UTF-8 is taken for the encoding of western Windows.
as_utf8 <- function(texts) {
  wrong <- which(!validEnc(texts))
  texts[wrong] <- iconv(texts[wrong], "windows-1252", "UTF-8", sub = "byte")
  texts
}

# Without signs of no width, with plain blanks, and with each accent in its letter.
visible_text <- function(texts) {
  trimws(gsub("(*UCP)\\s+", " ", gsub("\\p{Cf}", "", stringi::stri_trans_nfc(as_utf8(texts)), perl = TRUE), perl = TRUE))
}

# The same for texts that people take for one, as they differ only in capitals or in what nobody sees.
plain_texts <- function(texts) tolower(visible_text(texts))

taken_for_one <- function(texts) {
  plain <- plain_texts(texts)
  texts[plain %in% plain[duplicated(plain)]]
}
