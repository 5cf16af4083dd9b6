# A sheet "formatted as table" says a second time where the table is and what its columns are called.

change_tables <- function(folder, sheet, start, old, new, headers, changes) {
  named <- changes$cells$column[changes$cells$row == start$row] - start$column + 1
  if (!length(named) && identical(changes$columns, seq_along(old)) && nrow(old) == nrow(new)) return()
  area <- function(data) {
    rows <- start$row + c(0, max(1, nrow(data)))
    paste0(column_letters[start$column + c(0, length(data) - 1)], rows, collapse = ":")
  }
  parts <- related_parts(folder, sheet)
  for (part in parts$path[parts$kind == "table"]) {
    xml <- part_text(folder, part)
    columns <- list_elements(xml, "tableColumns", "tableColumn")
    total <- grepl("totalsRowCount=\"[1-9]", xml)
    if (total || !grepl(paste0(" ref=\"", area(old), "\""), xml, fixed = TRUE) || anyDuplicated(tolower(headers))) {
      stop("The sheet is formatted as a table that can't take in what you changed.", new_file)
    }
    ids <- max(as.numeric(attribute(columns, "id"))) + seq_along(new)
    columns <- columns[changes$columns]
    added <- is.na(columns)
    columns[added] <- paste0(" id=\"", ids[added], "\"/>")
    columns[named] <- paste0(" name=\"", attribute_xml(headers[named]), "\"", without(columns[named], "name"))
    xml <- gsub(paste0(" ref=\"", area(old), "\""), paste0(" ref=\"", area(new), "\""), xml, fixed = TRUE)
    change_part(set_elements(xml, "tableColumns", "tableColumn", columns), folder, part)
  }
}
