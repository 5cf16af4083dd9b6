# How a workbook's cells show their values. A date is a number in a cell that has the format of a date.

moment_formats <- c(Date = "yyyy-mm-dd", POSIXct = "yyyy-mm-dd hh:mm:ss", hms = "[h]:mm:ss")

# Gives each value the number of a style that shows it as what it is: the cell's own or, if need be, a new sibling.
fit_styles <- function(folder, part, styles, kinds) {
  xml <- part_text(folder, part)
  known <- list_elements(xml, "cellXfs", "xf")
  formats <- list_elements(xml, "numFmts", "numFmt")
  codes <- setNames(attribute(formats, "formatCode"), attribute(formats, "numFmtId"))
  ids <- attribute(known, "numFmtId")
  for_moments <- shows_moments(ids, codes[ids])[styles + 1]
  wrong <- ifelse(kinds %in% names(moment_formats), !for_moments, kinds == "number" & for_moments)
  if (!any(wrong)) return(styles)

  pairs <- unique(list2DF(list(style = styles, kind = kinds))[wrong, ])
  codes <- moment_formats[intersect(names(moment_formats), pairs$kind)]
  ids <- setNames(max(163, as.numeric(attribute(formats, "numFmtId"))) + seq_along(codes), names(codes))
  new_formats <- sprintf(" numFmtId=\"%.0f\" formatCode=\"%s\"/>", ids, codes)
  if (length(codes)) xml <- set_elements(xml, "numFmts", "numFmt", c(formats, new_formats))
  siblings <- without(known[pairs$style + 1], "numFmtId|applyNumberFormat")
  ids <- c(ids, number = 0)[pairs$kind]
  siblings <- paste0(" numFmtId=\"", ids, "\" applyNumberFormat=\"1\"", siblings)
  change_part(set_elements(xml, "cellXfs", "xf", c(known, siblings)), folder, part)
  new <- length(known) + seq_len(nrow(pairs)) - 1
  styles[wrong] <- new[match(paste(styles, kinds)[wrong], paste(pairs$style, pairs$kind))]
  styles
}

# The built-in formats of dates and times have numbers of their own; the others tell by the letters in their codes.
shows_moments <- function(ids, codes) {
  bare <- gsub("\"[^\"]*\"|&quot;.*?&quot;|\\\\.|\\[(?![hms]+\\])[^]]*\\]|general", "", codes, TRUE, TRUE)
  ifelse(is.na(codes), as.numeric(ids) %in% c(14:22, 27:36, 45:47, 50:58), grepl("[dmyhs]", bare, ignore.case = TRUE))
}
