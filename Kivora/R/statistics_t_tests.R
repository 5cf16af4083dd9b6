# Tests of means, with a row for each variable, and effect sizes beside them.
#
# The data is piped in, or the dataset and its variables are named. `missing` is 0 where each test uses all values of
# its variable, and 1 where only rows without any missing value count. The other arguments name the effect sizes that
# are wanted, as in cohens_d = TRUE.

#' Compare means with a t-test
#'
#' `KivoOneSmTTest()` compares the mean of each variable with a number. `KivoIndSmTTest()` compares the means of two
#' groups: with the variance that they share, and as Welch does, without one.
#' @param data a data frame
#' @param varNamesOrVarGlobalIndices the names of the variables to test
#' @param mu the number to compare with
#' @param conf.level the confidence level
#' @param alternative `"two.sided"`, `"less"` or `"greater"`
#' @param ... which effect sizes to add, as for [KivoEffectSizes()]
#' @param missing 0 where each test uses all values of its variable, 1 where only rows without any missing value count
#' @param datasetNameOrDatasetGlobalIndex in place of `data`, the name of the dataset
#' @examples
#' KivoOneSmTTest(mtcars, "mpg", mu = 20, cohens_d = TRUE)
#' KivoIndSmTTest(mtcars, "mpg", group = "am")
KivoOneSmTTest <- function(data = get_dataset(datasetNameOrDatasetGlobalIndex),
                           varNamesOrVarGlobalIndices = names(data), mu = 0, conf.level = 0.95,
                           alternative = "two.sided", ..., missing = 0, datasetNameOrDatasetGlobalIndex = NULL) {
  data <- as.data.frame(data)[varNamesOrVarGlobalIndices]
  if (missing == 1) data <- stats::na.omit(data)
  test_each(data, c(mean = mu), alternative, function(x) {
    test <- stats::t.test(x, mu = mu, conf.level = conf.level, alternative = alternative)
    list(
      Statistics = sample_statistics(x),
      `One-sample t-test` = test_row(test, Mean = test$estimate),
      `Effect sizes` = KivoEffectSizes(x, ..., mu = mu, conf.level = conf.level, alternative = alternative)
    )
  })
}

#' @rdname KivoOneSmTTest
#' @param group the name of the variable that tells the two groups
KivoIndSmTTest <- function(data = get_dataset(datasetNameOrDatasetGlobalIndex),
                           varNamesOrVarGlobalIndices = setdiff(names(data), group), group = dplyr::group_vars(data),
                           conf.level = 0.95, alternative = "two.sided", ..., missing = 0,
                           datasetNameOrDatasetGlobalIndex = NULL) {
  data <- as.data.frame(data)[c(varNamesOrVarGlobalIndices, group)]
  if (missing == 1) data <- stats::na.omit(data)
  groups <- factor(data[[group]])
  if (nlevels(groups) != 2) {
    found <- if (nlevels(groups)) paste0(nlevels(groups), ": ", shorten_list(levels(groups))) else "none"
    stop("The test compares two groups, but \"", group, "\" has ", found, ".", call. = FALSE)
  }
  null <- setNames(0, paste("difference in means between", paste("group", levels(groups), collapse = " and ")))
  test_each(data[varNamesOrVarGlobalIndices], null, alternative, function(x) {
    samples <- split(x[!is.na(x)], groups[!is.na(x)])
    rows <- lapply(c(TRUE, FALSE), function(equal) {
      # A single value does not vary, but may share the other group's variance.
      if (!equal && any(lengths(samples) == 1)) return(named_row(Error = "too few values"))
      test <- stats::t.test(
        samples[[1]], samples[[2]], var.equal = equal, conf.level = conf.level, alternative = alternative
      )
      test_row(test, Difference = -diff(test$estimate))
    })
    list(
      Statistics = cbind(Group = levels(groups), do.call(rbind, lapply(samples, sample_statistics))),
      `Independent samples t-test` = cbind(Variances = c("Equal", "Unequal"), dplyr::bind_rows(rows)),
      `Effect sizes` =
        KivoEffectSizes(samples[[1]], samples[[2]], ..., conf.level = conf.level, alternative = alternative)
    )
  })
}

# Joins the tables that `test` gives for each variable. The second one holds the tests, or why there is none.
test_each <- function(variables, null, alternative, test) {
  results <- lapply(variables, function(x) tryCatch(test(x), error = function(error) error))
  failed <- vapply(results, inherits, NA, "error")
  reasons <- vapply(results[failed], why_untested, "")
  if (all(failed)) stop("\"", names(variables)[1], "\" can't be tested: ", reasons[1], call. = FALSE)
  tables <- do.call(Map, c(list(dplyr::bind_rows), unname(Map(function(tables, name) {
    lapply(Filter(length, tables), function(rows) cbind(Variable = name, rows))
  }, results[!failed], names(variables)[!failed]))))
  if (any(failed)) {
    tested <- dplyr::bind_rows(tables[[2]], named_row(Variable = names(variables)[failed], Error = reasons))
    tables[[2]] <- tested[order(match(tested$Variable, names(variables))), ]
  }
  if (!is.null(tables[[2]]$Error)) tables[[2]]$Error[is.na(tables[[2]]$Error)] <- ""
  tables <- lapply(tables, `row.names<-`, NULL)
  hypothesis <- rk.describe.alternative(list(alternative = alternative, null.value = null))
  tables[[2]] <- with_note(tables[[2]], paste("Alternative hypothesis:", hypothesis))
  tables
}

why_untested <- function(error) {
  said <- conditionMessage(error)
  if (startsWith(said, "not enough")) "too few values"
  else if (startsWith(said, "data are essentially constant")) "values that don't vary"
  else if (startsWith(said, "missing value where")) "infinite values"
  else said
}

sample_statistics <- function(x) {
  x <- x[!is.na(x)]
  named_row(n = length(x), Mean = mean(x), `Std. dev.` = stats::sd(x), `Std. error` = kivostderr(x))
}

test_row <- function(test, ...) {
  # R says so of all constants but 0.
  if (test$stderr == 0) stop("data are essentially constant")
  level <- attr(test$conf.int, "conf.level")
  row <- named_row(t = test$statistic, df = test$parameter, `p-value` = test$p.value, ...)
  cbind(row, limits(test$conf.int[1], test$conf.int[2], level))
}
