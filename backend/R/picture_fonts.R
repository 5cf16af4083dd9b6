# A plot's texts are measured in R and drawn by the browser. Both must use the same font, or letters overlap, and legends
# are too narrow for them.

font_face <- function(family, ...) {
  file <- systemfonts::match_font(family, ...)$path
  list(alias = systemfonts::font_info(path = file)$family, file = file)
}

text_font <- function(family) {
  list(
    plain = font_face(family), bold = font_face(family, bold = TRUE), italic = font_face(family, italic = TRUE),
    bolditalic = font_face(family, bold = TRUE, italic = TRUE)
  )
}

# The usual font lacks the letters of many languages. Of those that have some, the one that has most, and ours as well.
font_with <- function(letters) {
  count_known <- function(family) {
    known <- systemfonts::glyph_info(c("a", letters), path = systemfonts::match_font(family)$path)$index > 0
    known[1] * sum(known)
  }
  if (!length(letters) || count_known("sans") > length(letters)) return("sans")
  others <- systemfonts::font_info(path = unique(systemfonts::font_fallback(letters, "sans")$path))$family
  families <- c("sans", others)
  families[which.max(vapply(families, count_known, 0))]
}

# The letters beyond those of western Europe that a plot may show: those of the open datasets and of its code.
letters_in_use <- function() {
  texts <- unlist(lapply(open_datasets(), function(name) utils::head(texts_in(utils::head(get_dataset(name), 100)), 1000)))
  letters <- unique(unlist(strsplit(as_utf8(c(pictures$code, texts)), "")))
  letters[which(vapply(letters, utf8ToInt, 0L) > 0x17f)]
}
