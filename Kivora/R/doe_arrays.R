# Orthogonal arrays: in any two columns, all pairs of levels come equally often. An array is known by its runs and
# columns: L18.2.1.3.7 has 18 runs, one column with 2 levels and seven with 3.
#
# Larger arrays are made of smaller ones. A difference matrix has r rows, and the differences of any two columns hold
# all s levels equally often. Adding each level to all of it gives r times s runs, with a further column for the row
# that a run came from. And a column with r levels can give its place to the columns of an array with r runs.

# The arrays with this many runs, by name: the levels of their columns, and how each is made.
arrays_of <- local({
  known <- list()
  function(runs) {
    key <- as.character(runs)
    if (is.null(known[[key]])) known[[key]] <<- find_arrays(runs)
    known[[key]]
  }
})

find_arrays <- function(runs) {
  sizes <- seq_len(runs)[-1]
  expanded <- lapply(sizes[runs %% sizes == 0 & sizes < runs], function(levels) {
    width <- ncol(difference_matrix(runs / levels, levels))
    list(levels = c(rep(levels, width), runs / levels), expand = levels)
  })
  found <- c(list(list(levels = runs)), expanded, special_arrays(runs))
  names(found) <- vapply(found, array_name, "", runs)
  found <- found[!duplicated(names(found))]
  at <- 1
  while (at <= length(found)) {
    array <- found[[at]]
    for (level in setdiff(array$levels, runs)) {
      column <- match(level, array$levels)
      for (smaller in arrays_of(level)) {
        split <- list(levels = c(array$levels[-column], smaller$levels), from = array, column = column, by = smaller)
        found[[array_name(split, runs)]] <- found[[array_name(split, runs)]] %||% split
      }
    }
    at <- at + 1
  }
  found[!covered(found)]
}

# Arrays that another one with the same runs holds.
covered <- function(arrays) {
  levels <- unique(unlist(lapply(arrays, `[[`, "levels")))
  counts <- lapply(arrays, function(array) tabulate(match(array$levels, levels), length(levels)))
  counts <- matrix(unlist(counts), length(levels))
  vapply(seq_along(arrays), function(i) any(colSums(counts < counts[, i]) == 0 & colSums(counts > counts[, i]) > 0), NA)
}

array_name <- function(array, runs) {
  counts <- table(array$levels)
  paste0("L", runs, ".", paste(names(counts), counts, sep = ".", collapse = "."))
}

build_array <- function(array, runs) {
  if (!is.null(array$table)) return(array$table())
  if (!is.null(array$by)) {
    whole <- build_array(array$from, runs)
    column <- whole[, array$column]
    return(cbind(whole[, -array$column], build_array(array$by, max(column) + 1)[column + 1, ]))
  }
  if (is.null(array$expand)) return(matrix(seq_len(runs) - 1))
  levels <- array$expand
  rows <- runs / levels
  differences <- difference_matrix(rows, levels)
  shifted <- lapply(seq_len(levels) - 1, function(level) add_levels(differences, level, levels))
  cbind(do.call(rbind, shifted), rep(seq_len(rows) - 1, levels))
}

# Arrays that no smaller ones make.
special_arrays <- function(runs) {
  if (runs < 4 || runs %% 4 || runs == 92) return()
  mixed <- switch(as.character(runs),
    `12` = level_rows(
      "01111", "01010", "00101", "00000", "11101", "11000", "10011", "10110", "21011", "21100", "20001", "20110"
    ),
    `20` = level_rows(
      "011111111", "010011100", "001100011", "000000000", "111010010", "110101001", "101111100", "100000111",
      "210110001", "211000100", "201011011", "200101110", "311001010", "311100101", "300011001", "300110110",
      "410110010", "410001111", "401101000", "401010101"
    ),
    `28` = level_rows(
      "0111111111111", "0100000001000", "0001010010101", "0010101100010", "1100011011010", "1111110000011",
      "1011001111100", "1000100100101", "2111000111011", "2101010100100", "2000111010110", "2010101001001",
      "3100100011110", "3110110110001", "3011011000000", "3001001101111", "4101101000111", "4100011101001",
      "4011000010010", "4010110111100", "5110001010101", "5101101110000", "5010010001111", "5001110101010",
      "6110000100110", "6111111001100", "6000011110011", "6001100011001"
    )
  )
  signs <- list(levels = rep(2, runs - 1), table = function() (1 - hadamard(runs)[, -1]) / 2)
  if (is.null(mixed)) return(list(signs))
  list(signs, list(levels = c(runs / 4, rep(2, ncol(mixed) - 1)), table = function() mixed))
}

difference_matrix <- function(rows, levels) {
  if (levels == 2 && rows %% 4 == 0 && rows != 92) return((1 - hadamard(rows)) / 2)
  stored <- switch(paste(rows, levels),
    `6 3` = level_rows("000000", "001122", "010212", "012021", "021201", "022110"),
    `10 5` = level_rows(
      "0000000000", "0011223344", "0103241423", "0134310242", "0230134124", "0242013431", "0312404213", "0324142301",
      "0421431032", "0443322110"
    ),
    `12 3` = level_rows(
      "000000000000", "000011112222", "000102221112", "001220120121", "010221202011", "012012020211", "012120012102",
      "012202111020", "021020211210", "021102102201", "021211021002", "022111200120"
    )
  )
  if (!is.null(stored)) return(t(stored))
  if (rows %% levels) return(matrix(0, rows))
  field <- length(unique(prime_factors(levels))) == 1
  # Products in a field differ evenly, also when only some of their digits are kept.
  if (field && has_field(rows)) return(field_products(rows) %% levels)
  if (field) return(sum_of_matrices(difference_matrix(rows / levels, levels), field_products(levels), levels))
  cbind(0, rep(seq_len(levels) - 1, each = rows / levels))
}

sum_of_matrices <- function(outer, inner, levels) {
  rows <- expand.grid(inner = seq_len(nrow(inner)), outer = seq_len(nrow(outer)))
  columns <- expand.grid(inner = seq_len(ncol(inner)), outer = seq_len(ncol(outer)))
  add_levels(outer[rows$outer, columns$outer], inner[rows$inner, columns$inner], levels)
}

# Digit by digit where the number of levels is a power of a prime.
add_levels <- function(x, y, levels) {
  prime <- prime_factors(levels)[1]
  if (prime^round(log(levels, prime)) != levels) return((x + y) %% levels)
  sum <- 0
  for (place in prime^(seq_len(round(log(levels, prime))) - 1)) {
    sum <- sum + place * ((x %/% place + y %/% place) %% prime)
  }
  sum
}

has_field <- function(size) {
  primes <- prime_factors(size)
  length(primes) == 1 || size %in% c(4, 8, 9, 16)
}

# The multiplication table of the field with this many elements, whose digits are the coefficients of polynomials.
field_products <- function(size) {
  elements <- seq_len(size) - 1
  prime <- prime_factors(size)[1]
  if (size == prime) return(outer(elements, elements) %% prime)
  degree <- round(log(size, prime))
  # What the power that is one too high equals.
  reduced <- c(`4` = 3, `8` = 3, `9` = 2, `16` = 3)[[as.character(size)]]
  times_x <- function(values) {
    top <- values %/% prime^(degree - 1)
    result <- (values %% prime^(degree - 1)) * prime
    for (count in seq_len(prime - 1)) result <- ifelse(top >= count, add_levels(result, reduced, size), result)
    result
  }
  product <- matrix(0, size, size)
  power <- elements
  for (place in seq_len(degree)) {
    digit <- (elements %/% prime^(place - 1)) %% prime
    for (count in seq_len(prime - 1)) {
      product <- add_levels(product, outer(ifelse(digit >= count, 1, 0), power), size)
    }
    power <- times_x(power)
  }
  product
}
