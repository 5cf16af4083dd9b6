# Nelson's eight tests (1984): patterns on a control chart that chance hardly ever makes.

# What each one looks for, with its usual K.
special_causes <- data.frame(
  argument = c(
    "one.point.k.stdv", "k.run.same.side", "k.run.increase.decrease", "k.run.alternating",
    "k.plusone.run.beyond.2dev", "k.plusone.run.beyond.1dev", "k.run.within.1dev", "k.run.beyond.1dev"
  ),
  K = c(3, 9, 6, 14, 2, 4, 15, 8),
  pattern = c(
    "One point more than %s\u03c3 from the center line", "%s points in a row on the same side of the center line",
    "%s points in a row, all increasing or all decreasing", "%s points in a row, alternating up and down",
    "%s out of %s+1 points more than 2\u03c3 from the center line, on the same side",
    "%s out of %s+1 points more than 1\u03c3 from the center line, on the same side",
    "%s points in a row within 1\u03c3 of the center line", "%s points in a row more than 1\u03c3 from the center line"
  )
)

# Those that the next charts look for: their numbers, each with its K.
chart_settings <- list2env(list(tests = numeric(), digits = 2), parent = emptyenv())

#' Choose tests for special causes
#'
#' Control charts that are drawn later mark the points that these tests find: patterns that chance hardly ever makes.
#' @param ... `test1 = TRUE` to `test8 = TRUE` switch Nelson's eight tests on. How many points each looks for is said by
#'   `one.point.k.stdv`, `k.run.same.side`, `k.run.increase.decrease`, `k.run.alternating`, `k.plusone.run.beyond.2dev`,
#'   `k.plusone.run.beyond.1dev`, `k.run.within.1dev` and `k.run.beyond.1dev`
#' @param digits how many decimals the charts show
#' @examples
#' KivoSetSixSigmaTestOptions(test1 = TRUE, test2 = TRUE, k.run.same.side = 7)
#' plot.qcc.spc.phases("xbar.one", Nile)
KivoSetSixSigmaTestOptions <- function(..., digits = 2) {
  given <- list(...)
  unknown <- setdiff(names(given), c(paste0("test", 1:8), special_causes$argument))
  if (length(unknown)) stop("There is no test option \"", unknown[1], "\".", call. = FALSE)
  on <- which(vapply(paste0("test", 1:8), function(test) isTRUE(given[[test]]), NA))
  limits <- vapply(on, function(test) given[[special_causes$argument[test]]] %||% special_causes$K[test], 0)
  chart_settings$tests <- setNames(limits, on)
  chart_settings$digits <- digits
  invisible()
}

test_names <- function(tests) {
  patterns <- special_causes$pattern[as.numeric(names(tests))]
  vapply(seq_along(tests), function(i) gsub("%s", format(tests[[i]]), patterns[i], fixed = TRUE), "")
}

# Which points complete a pattern: a row for each point, a column for each test. `z` is how many standard errors a point
# lies above the center line.
find_special_causes <- function(z, tests) {
  # Means that are the same may differ by the noise of R's arithmetic.
  z <- round(z, 9)
  found <- vapply(names(tests), function(test) {
    k <- tests[[test]]
    up <- c(FALSE, diff(z) > 0)
    down <- c(FALSE, diff(z) < 0)
    before <- function(flags) c(FALSE, flags[-length(flags)])
    switch(as.numeric(test),
      abs(z) > k,
      in_a_row(z > 0, k) | in_a_row(z < 0, k),
      in_a_row(up, k - 1) | in_a_row(down, k - 1),
      in_a_row((up & before(down)) | (down & before(up)), k - 2),
      most_of(z > 2, k) | most_of(z < -2, k),
      most_of(z > 1, k) | most_of(z < -1, k),
      in_a_row(abs(z) < 1, k),
      in_a_row(abs(z) > 1, k)
    )
  }, logical(length(z)))
  matrix(found, nrow = length(z), dimnames = list(NULL, names(tests)))
}

in_a_row <- function(flags, k) stats::ave(as.numeric(flags), cumsum(!flags), FUN = cumsum) >= k

# A flagged point with so many others among the K points before it that K of K+1 are flagged.
most_of <- function(flags, k) {
  count <- cumsum(flags)
  flags & count - c(numeric(k + 1), count)[seq_along(flags)] >= k
}
