# Typed code (code_typed.R) as R can read it: there are no dates without quotes, no names of two words, and no points between
# thousands. Texts and names in quotes are passed over.

as_readable <- function(code, data) {
  outside <- function(form) paste0("([\"'`]).*?\\1(*SKIP)(*FAIL)|(?<![\\w.])(", form, ")(?![\\w.])")
  odd <- regmatches(code, regexpr(outside("[1-9]\\d{0,2}[.]\\d\\d0"), code, perl = TRUE))
  if (length(odd)) can_not_mean("For ", odd, ", write ", sub(".", "", odd, fixed = TRUE), " or ", as.numeric(odd), ".")
  replace_all <- function(form, new) code <<- gsub(outside(form), new, code, perl = TRUE)
  replace_all("\\d{4}-\\d\\d-\\d\\d", "as.Date(\"\\2\")")
  replace_all("\\d\\d?[.]\\d\\d?[.]\\d{4}", "\"\\2\"")
  # As they stand above the columns in the file; the longest first, as it may begin like others.
  headers <- Filter(function(header) grepl("^[\\w.]+( [\\w.]+)+$", header, perl = TRUE), attr(data, "headers", exact = TRUE))
  for (name in names(headers)[order(-nchar(headers))]) replace_all(gsub(".", "[.]", headers[[name]], fixed = TRUE), name)
  code
}
