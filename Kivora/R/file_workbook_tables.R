# A sheet "formatted as table" says a second time where the table is and what its columns are called.

# `from` gives the old column behind each new one.
change_tables <- function(folder, sheet, start, old, new, headers, from) {
  area <- function(data) {
    columns <- column_letters[start$column + c(0, length(data) - 1)]
    rows <- as.integer(start$row + c(0, max(1, nrow(data))))
    paste0(" ref=\"", paste0(columns, rows, collapse = ":"), "\"")
  }
  parts <- related_parts(folder, sheet)
  for (part in parts$path[parts$kind == "table"]) {
    xml <- part_text(folder, part)
    fits <- grepl(area(old), xml, fixed = TRUE) && !grepl("totalsRowCount=\"[1-9]", xml)
    if (!fits || anyDuplicated(tolower(headers))) {
      stop("The sheet is formatted as a table that can't take in what has changed.", new_file)
    }
    known <- list_elements(xml, "tableColumns", "tableColumn")
    columns <- known[from]
    columns[is.na(from)] <- sprintf(" id=\"%.0f\"/>", max(as.numeric(attribute(known, "id"))) + which(is.na(from)))
    named <- is.na(from) | names(new) != names(old)[from]
    columns[named] <- paste0(" name=\"", attribute_xml(headers[named]), "\"", without(columns[named], "name"))
    xml <- gsub(area(old), area(new), xml, fixed = TRUE)
    change_part(set_elements(xml, "tableColumns", "tableColumn", columns), folder, part)
  }
}
