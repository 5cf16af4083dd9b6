# Files of Stata 14 and later consist of parts between tags. A map at the beginning says where each of them stands.

stata_parts <- c(
  "header", "map", "variable_types", "varnames", "sortlist", "formats", "value_label_names", "variable_labels",
  "characteristics", "data", "strls", "value_labels", "end"
)

# Gives nothing for files that are built otherwise.
split_stata <- function(file) {
  start <- readBin(file, "raw", 5000)
  if (!begins_with(start, charToRaw("<stata_dta><header><release>118</release><byteorder>LSF<"))) return()
  map <- grepRaw("</header><map>", start, fixed = TRUE) + 13
  places <- vapply(8 * 0:13, function(skip) little_endian(start[map + skip + 1:8]), 0)
  connection <- file(file, "rb")
  on.exit(close(connection))
  setNames(lapply(diff(places), function(size) readBin(connection, "raw", size)), stata_parts)
}

join_stata <- function(parts, file) {
  ends <- cumsum(lengths(parts))
  parts$map <- tagged("map", unlist(lapply(c(0, ends), function(place) as.raw(place %/% 256^(0:7) %% 256))))
  connection <- file(file, "wb")
  on.exit(close(connection))
  for (part in parts) writeBin(part, connection)
}

tagged <- function(tag, bytes) c(charToRaw(paste0("<", tag, ">")), bytes, charToRaw(paste0("</", tag, ">")))

between_tags <- function(part) {
  tag <- match(charToRaw(">"), utils::head(part, 30))
  part[seq_len(length(part) - 2 * tag - 1) + tag]
}

# The entries of a part, with their own tags. Each begins with a size, which leaves out `more` bytes.
split_entries <- function(part, more = 0) {
  bytes <- between_tags(part)
  entries <- list()
  from <- 0
  while (from < length(bytes)) {
    tag <- match(charToRaw(">"), bytes[from + 1:10])
    size <- tag + 4 + little_endian(bytes[from + tag + 1:4]) + more + tag + 1
    entries <- c(entries, list(bytes[from + seq_len(size)]))
    from <- from + size
  }
  entries
}

# Names have 129 bytes.
name_field <- function(name) c(charToRaw(enc2utf8(name)), raw(129))[1:129]

split_names <- function(part) {
  if (!length(fields <- between_tags(part))) return(character())
  apply(matrix(fields, 129), 2, text_until_zero)
}

text_until_zero <- function(bytes) {
  text <- rawToChar(bytes[seq_len(match(as.raw(0), bytes, length(bytes) + 1) - 1)])
  Encoding(text) <- "UTF-8"
  text
}
