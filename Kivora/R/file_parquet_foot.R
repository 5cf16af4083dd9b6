# What stands at the end of a Parquet file, and tells where its groups of rows are: fields in fields, each by a number.

# A copy of the file whose end names neither groups without rows nor dictionaries at the place 0, where none can be.
without_empty_parts <- function(file) {
  has_rows <- nanoparquet::read_parquet_metadata(file)$row_groups$num_rows > 0
  bytes <- readBin(file, "raw", file.size(file))
  end <- length(bytes) - 8
  foot <- copy_fields(bytes[seq(to = end, length.out = little_endian(bytes[end + 1:4]))], function(value, place) {
    if (place == "4") value[has_rows]
    else if (place != "4 1 3 11" || !identical(value, raw(1))) value
  })
  copy <- tempfile()
  # Whoever reads the file begins at its end.
  writeBin(c(bytes, foot, writeBin(length(foot), raw(), endian = "little"), charToRaw("PAR1")), copy)
  copy
}

# Writes the fields anew, as `change` gives them: it gets the bytes of a field, or a list of them, and the numbers that lead
# there. What it gives NULL for is left out.
copy_fields <- function(bytes, change) {
  at <- 0
  take <- function(count) {
    at <<- at + count
    bytes[seq(to = at, length.out = count)]
  }
  # Each byte holds seven bits, and says by the eighth whether another follows.
  take_number <- function() {
    end <- at + 1
    while (bytes[end] >= 128) end <- end + 1
    take(end - at)
  }
  value_of <- function(number) sum(as.integer(number) %% 128 * 128^(seq_along(number) - 1))
  take_text <- function() c(size <- take_number(), take(value_of(size)))
  take_list <- function(place) {
    head <- as.integer(take(1))
    size <- if (head < 240) head %/% 16 else value_of(take_number())
    items <- change(lapply(seq_len(size), function(item) take_value(head %% 16, place)), place)
    size <- length(items)
    # The size in a number of its own may have two bytes or more.
    digits <- size %/% 128^(0:4) %% 128 + 128 * (size >= 128^(1:5))
    c(as.raw(240 + head %% 16), as.raw(digits[c(TRUE, size >= 128^(1:4))]), unlist(items))
  }
  take_value <- function(kind, place) {
    switch(kind, raw(), raw(), take(1), take_number(), take_number(), take_number(), take(8), take_text(), take_list(place),
      take_list(place), stop("The file is damaged.", call. = FALSE), take_fields(place))
  }
  take_fields <- function(place = NULL) {
    fields <- list()
    number <- written <- 0
    while ((head <- as.integer(take(1))) > 0) {
      number <- number + head %/% 16
      here <- paste(c(place, number), collapse = " ")
      value <- take_value(head %% 16, here)
      if (head %% 16 != 9) value <- change(value, here)
      if (is.null(value)) next
      fields <- c(fields, list(as.raw(16 * (number - written) + head %% 16), value))
      written <- number
    }
    c(unlist(fields), as.raw(0))
  }
  take_fields()
}
