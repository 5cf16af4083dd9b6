# What a file of SPSS says besides its variables: sets of answers, roles, attributes and notes. haven leaves that out. It
# is carried over as text, in which the variables go by their names.

spss_extras <- c("5", "7", "17", "18", "19")

# `names` are those of the columns in the file. In some of the texts, they have shorter ones.
read_spss_extras <- function(head, columns, notes) {
  if ("6" %in% names(head$records)) note_lost("the dates of a series")
  texts <- lapply(head$records[intersect(spss_extras, names(head$records))], function(places) {
    text_until_zero(head$bytes[places])
  })
  # Most files say of each variable that it has the usual role.
  roles <- gsub("$@Role('0'\n)", "", texts[["18"]] %||% "", fixed = TRUE, useBytes = TRUE)
  if (!grepl("(", roles, fixed = TRUE, useBytes = TRUE)) texts[["18"]] <- NULL
  if (!length(texts) && !length(notes)) return()
  encoding <- rawToChar(head$bytes[head$records[["20"]]])
  is_utf8 <- toupper(encoding) == "UTF-8" || isTRUE(head$numbers(head$records[["3"]][29]) == 65001)
  is_plain <- all(charToRaw(paste(c(texts, notes), collapse = "")) < 0x80)
  # In UTF-8, letters would take more room there than the file says.
  if (!is_utf8 && !is_plain || any(nchar(notes, "bytes") > 80)) {
    note_lost("notes, roles or sets of answers")
    return()
  }
  list(texts = texts, notes = notes, names = names(columns), short = tolower(head$names[first_parts(columns)]))
}

write_spss_extras <- function(data, file, request, has_blocks) {
  extras <- request$settings
  if (is.null(extras)) return()
  from <- trace_columns(request$before, request$now, trace_rows(request$before, request$now))
  head <- read_spss_head(readBin(file, "raw", file.size(file)))
  short <- tolower(head$names[first_parts(data)])
  by_old <- function(new, old) setNames(new, old[from])[!is.na(from)]
  changed <- Map(function(kind, text) {
    if (kind == "17") text
    else if (kind == "18") change_attributes(text, by_old(names(data), extras$names))
    else change_lists(text, if (kind == "5") by_old(names(data), extras$names) else by_old(short, extras$short))
  }, names(extras$texts), extras$texts)
  texts <- Filter(nzchar, changed)
  records <- Map(function(kind, text) {
    c(as_bytes(c(7, kind, 1, nchar(text, "bytes"))), charToRaw(text))
  }, names(texts), texts)
  notes <- unlist(lapply(extras$notes, pad_bytes, 80))
  records <- c(if (length(notes)) c(as_bytes(c(6, length(notes) / 80)), notes), unlist(records))
  bytes <- if (has_blocks) move_blocks(head$bytes, head$end + 1, length(records)) else head$bytes
  writeBin(append(bytes, records, head$end - 8), file)
  kept <- list(texts = texts, notes = extras$notes, names = names(data), short = short)
  if (!is.null(request$datasetName)) note_file(request$datasetName, list(settings = kept))
}

# Each line names a set and what belongs to it: "$colours=D1 1 7 Colours red blue".
change_lists <- function(text, names) {
  changed <- vapply(strsplit(text, "\n", fixed = TRUE)[[1]], function(line) {
    bytes <- charToRaw(line)
    start <- own_words(bytes)
    variables <- names[strsplit(trimws(rawToChar(bytes[-seq_len(start)])), " +")[[1]]]
    variables <- variables[!is.na(variables)]
    if (length(variables)) paste0(text_until_zero(bytes[seq_len(start)]), paste(variables, collapse = " "), "\n") else ""
  }, "")
  paste(changed, collapse = "")
}

# How far a set's own words reach. Before its label, and before the value that counts, stands how many bytes they have.
own_words <- function(bytes) {
  start <- regmatches(text <- rawToChar(bytes), regexpr("^[^=]*=(C |D|E \\d+ | *)", text, useBytes = TRUE))
  at <- nchar(start, "bytes")
  counted <- if (grepl("=C", start)) 1 else if (grepl("=[DE]", start)) 2 else 0
  for (i in seq_len(counted)) {
    size <- sub(" .*", "", rawToChar(bytes[at + 1:min(6, length(bytes) - at)]), useBytes = TRUE)
    if (!grepl("^\\d+$", size)) break
    at <- at + nchar(size) + 1 + as.integer(size) + 1
  }
  at
}

# "sex:$@Role('0'\n)/age:$@Role('1'\n)"
change_attributes <- function(text, names) {
  entries <- strsplit(text, "(?<=\n\\))/", perl = TRUE)[[1]]
  variables <- names[sub(":.*", "", entries)]
  known <- !is.na(variables)
  paste(paste0(variables, sub("^[^:]*", "", entries))[known], collapse = "/")
}
