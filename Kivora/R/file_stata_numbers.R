# Stata has numbers of one to eight bytes. haven writes all of them with eight, which would make a large survey several
# times as large as it was.

stata_double <- 65526
# By their codes, from the narrowest. What is above `most` means a missing value, of which there are 27.
stata_integers <- list2DF(list(
  type = c(65530, 65529, 65528), size = c(1, 2, 4), most = c(100, 32740, 2147483620)
))
stata_float <- 65527

stata_types <- function(parts) {
  bytes <- between_tags(parts$variable_types)
  readBin(bytes, "integer", length(bytes) / 2, 2, signed = FALSE, endian = "little")
}

# Gives the numbers the `types` that they had in the file, or the next wider one in which they have room.
narrow_numbers <- function(parts, types) {
  now <- stata_types(parts)
  chosen <- which(now == stata_double & types %in% c(stata_float, stata_integers$type))
  if (!length(chosen)) return(parts)
  widths <- ifelse(now <= 2045, now, ifelse(now == stata_float + 1, 4, 8))
  rows <- matrix(between_tags(parts$data), sum(widths))
  fields <- Map(function(end, width) rows[end - width + seq_len(width), , drop = FALSE], cumsum(widths), widths)
  narrowed <- Map(narrow_field, fields[chosen], types[chosen])
  fields[chosen] <- lapply(narrowed, `[[`, "bytes")
  now[chosen] <- vapply(narrowed, `[[`, 0, "type")
  parts$data <- tagged("data", as.vector(do.call(rbind, fields)))
  parts$variable_types <- tagged("variable_types", writeBin(as.integer(now), raw(), 2, endian = "little"))
  parts
}

# `field` holds the eight bytes of each number.
narrow_field <- function(field, type) {
  numbers <- readBin(as.vector(field), "double", ncol(field), endian = "little")
  # Their last bytes tell missing values, and of which kind they are.
  ends <- readBin(as.vector(field[5:8, ]), "integer", ncol(field), endian = "little")
  missing <- ends >= 0x7fe00000
  kinds <- (ends[missing] - 0x7fe00000) / 256
  given <- numbers[!missing]
  as_field <- function(type, size, values) {
    list(type = type, bytes = matrix(writeBin(values, raw(), size, endian = "little"), size))
  }
  for (i in which(stata_integers$type <= type)) {
    most <- stata_integers$most[i]
    if (all(given %% 1 == 0, given <= most, given >= -most - 27)) {
      numbers[missing] <- most + 1 + kinds
      return(as_field(stata_integers$type[i], stata_integers$size[i], as.integer(numbers)))
    }
  }
  short <- readBin(writeBin(given, raw(), 4), "double", length(given), 4)
  if (!identical(short, given) || any(abs(given) > 1.7e38)) return(list(type = stata_double, bytes = field))
  bits <- integer(length(numbers))
  bits[!missing] <- readBin(writeBin(given, raw(), 4), "integer", length(given))
  bits[missing] <- as.integer(0x7f000000 + 2048 * kinds)
  as_field(stata_float, 4, bits)
}
