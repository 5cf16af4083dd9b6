# R text as its expressions, each with its place in the text. Places count bytes, as the parser does.

# `from` and `to` bound the expressions; `texts` hold them with the comments in front of and beside them.
read_code <- function(text, most = -1) {
  expressions <- parse(text = text, n = most, keep.source = TRUE)
  line_starts <- c(0, which(charToRaw(text) == charToRaw("\n")))
  places <- vapply(attr(expressions, "srcref"), as.integer, integer(8))
  to <- line_starts[places[3, ]] + places[4, ]
  list(
    expressions = as.list(expressions),
    from = line_starts[places[1, ]] + places[2, ],
    to = to,
    texts = expression_texts(text, to)
  )
}

expression_texts <- function(text, to) {
  bytes <- charToRaw(text)
  cut <- function(from, to) {
    piece <- rawToChar(bytes[seq_len(max(0, to - from + 1)) + from - 1])
    Encoding(piece) <- "UTF-8"
    piece
  }
  line_ends <- c(which(bytes == charToRaw("\n")) - 1, length(bytes))
  ends <- vapply(to, function(end) {
    line_end <- line_ends[line_ends >= end][1]
    if (grepl("^[ \t;]*(#.*)?$", cut(end + 1, line_end))) line_end else end
  }, 0)
  pieces <- vapply(seq_along(ends), function(i) cut(c(0, ends)[i] + 1, ends[i]), "")
  gsub("^[\\s;]+|\\s+$", "", pieces, perl = TRUE)
}

# The expressions that the range touches, and where the cursor goes next; both places as the window counts.
read_code_at <- function(text, start, end) {
  characters <- utf8ToInt(text)
  units <- cumsum(c(0, 1 + (characters > 0xFFFF)))
  bytes <- cumsum(c(0, 1 + (characters > 0x7F) + (characters > 0x7FF) + (characters > 0xFFFF)))
  from <- bytes[findInterval(start - 1, units)] + 1
  to <- max(from, bytes[findInterval(end - 1, units)])

  code <- tryCatch(read_code(text), error = function(problem) read_code_near(text, from))
  touched <- which(code$from <= to & code$to >= from)
  done <- max(to, code$to[touched])
  following <- code$from[code$from > done]
  line_ends <- which(charToRaw(text) == charToRaw("\n"))
  stop_at <- c(following - 1, line_ends[line_ends > done], sum(bytes[length(bytes)]))[1]
  list(code = lapply(code, `[`, touched), cursor = units[findInterval(stop_at, bytes)])
}

# For a text with a syntax error: the expressions in front of it or, past it, those from this line on.
read_code_near <- function(text, from) {
  code <- read_code_before_error(text)
  if (length(code$to) && from <= max(code$to)) return(code)
  earlier <- charToRaw(text)
  line_start <- max(0, which(earlier[seq_len(from - 1)] == charToRaw("\n")))
  earlier[seq_len(line_start)][earlier[seq_len(line_start)] != charToRaw("\n")] <- charToRaw(" ")
  read_code_before_error(rawToChar(earlier), least = 1)
}

read_code_before_error <- function(text, least = 0) {
  most <- nchar(text)
  while (least < most) {
    middle <- (least + most + 1) %/% 2
    parses <- !inherits(try(parse(text = text, n = middle), silent = TRUE), "try-error")
    if (parses) least <- middle else most <- middle - 1
  }
  read_code(text, least)
}

syntax_problem <- function(problem) {
  sub("^<text>:(\\d+):(\\d+): ", "Syntax error in line \\1, column \\2: ", conditionMessage(problem))
}
