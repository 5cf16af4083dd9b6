#' How well items measure the same
#'
#' Gives Cronbach's alpha and what each item adds to it, as [psych::alpha()] does.
#' @param items a table with a row for each person and a column for each item; answers may be missing
#' @param keys the names of items that are to be reversed
#' @examples
#' KivoReliability(attitude[c("rating", "complaints", "learning")])
KivoReliability <- function(items, keys = NULL) {
  items <- items[rowSums(!is.na(items)) > 0, , drop = FALSE]
  if (!all(vapply(items, is.numeric, NA))) stop("The items must be numbers.", call. = FALSE)
  if (!all(vapply(items, stats::sd, 0, na.rm = TRUE) > 0) %in% TRUE) {
    stop(
      "An item without answers, with one answer for all, or with an infinite one tells nothing. Leave it out.",
      call. = FALSE
    )
  }
  # Without the remark that items have too many values to count them.
  found <- suppressMessages(psych::alpha(items, keys = keys))
  named <- function(table) {
    names(table)[1:3] <- c("Cronbach's Alpha", "Cronbach's Standardized Alpha", "Guttman's Lambda 6")
    table
  }
  Filter(length, list(
    `Reliability Statistics` = with_note(named(found$total), if (anyNA(items)) {
      "As answers are missing, each pair of items rests on those who answered both."
    }),
    `Reliability if an item is dropped` = if (length(items) > 2) named(found$alpha.drop),
    `Item Statistics` = with_note(found$item.stats, if (length(keys)) paste(
      "Reversed items count as", sum(range(items, na.rm = TRUE)), "minus the answer;",
      "reverse one that has a scale of its own yourself, with Variables > Compute."
    )),
    `Non missing response frequency for each item` = found$response.freq
  ))
}

diagnostic_statistics <- c(
  se = "Sensitivity", sp = "Specificity", pv.pos = "Positive Predictive Value (PPV)",
  pv.neg = "Negative Predictive Value (NPV)", diag.ac = "Diagnostic Accuracy", lr.pos = "Likelihood Ratio (+ test)",
  lr.neg = "Likelihood Ratio (- test)", nndx = "Number Needed to Diagnose", youden = "Youden's Index",
  p.rout = "Proportion Outcome Ruled Out", p.rin = "Proportion Outcome Ruled In",
  p.tpdn = "proportion of true outcome negative subjects that test positive",
  p.tndp = "proportion of true outcome positive subjects that test negative",
  p.dntp = "proportion of test positive subjects that are outcome negative",
  p.dptn = "proportion of test negative subjects that are outcome positive", diag.or = "Diagnostic Odds Ratio",
  ap = "Apparent Prevalence", tp = "True Prevalence"
)

#' How well a test tells who is ill
#'
#' Compares the results of a test with what is true, as [epiR::epi.tests()] does.
#' @param test,outcome the results and the truth: 1 is positive, 0 is negative
#' @param conf.level the confidence level
#' @examples
#' KivoDiagnosticTest(test = c(1, 1, 0, 0, 1, 0), outcome = c(1, 1, 0, 0, 0, 1))
KivoDiagnosticTest <- function(test, outcome, conf.level = 0.95) {
  if (!all(c(test, outcome) %in% c(1, 0, NA))) {
    stop(
      "Both variables must hold 1 for positive and 0 for negative. To change codes: Variables > Recode.", call. = FALSE
    )
  }
  # The positive results come first. epiR multiplies the counts, and whole numbers end at two billions.
  is_positive <- function(values) factor(values == 1, c(TRUE, FALSE))
  counts <- 1 * table(is_positive(test), is_positive(outcome))
  found <- epiR::epi.tests(counts, conf.level = conf.level)
  rows <- match(names(diagnostic_statistics), found$detail$statistic)
  figures <- found$detail[rows, c("est", "lower", "upper")]
  list(
    with_note(found$tab, table_of_counts_note(counts)),
    data.frame(Statistic = unname(diagnostic_statistics), figures, row.names = NULL)
  )
}
