test_that("variables are described in each group, each by what suits it", {
  data <- transform(mtcars, cyl = factor(cyl), day = as.Date("2024-01-01") + 0:31, mpg = replace(mpg, 3, NA))
  grouped <- dplyr::group_by(data[c("mpg", "day", "gear", "cyl")], cyl)
  found <- KivoSummaryStats(grouped, c(mean = TRUE, quantiles = TRUE), c(0.1, 0.5), additionalStats = c("var", ""))
  numbers <- found[["Numeric variables"]]
  expect_equal(numbers$Mean[1:3], as.vector(tapply(data$mpg, data$cyl, mean, na.rm = TRUE)))
  expect_equal(numbers$var[4:6], as.vector(tapply(data$gear, data$cyl, var)))
  expect_equal(numbers$Missing, c(1, 0, 0, 0, 0, 0))
  expect_equal(found$Dates$`50%`[2], "2024-01-06")

  # The same, with the variables side by side.
  turned <- KivoSummaryStats(grouped, c(mean = TRUE), long_table = FALSE)[[1]]
  expect_equal(turned$gear[turned$Statistic == "Mean"], c("4.0909", "3.8571", "3.2857"))
  named <- KivoSummaryStats(
    datasetColumnObjects = data["gear"], groupByColumnObjects = data["cyl"], stats = c(mean = TRUE)
  )
  expect_equal(named[[1]]$Mean, numbers$Mean[4:6])
})

test_that("rare values are counted together, and missing ones apart", {
  data <- data.frame(town = factor(c("b", "c", "c", "a", NA, "c", "b", "d"), levels = c("d", "c", "b", "a", "e")))
  expect_equal(KivoFrequency(data)$town$Value, c("d", "c", "b", "a", "e", "(Missing)"))
  top <- KivoFactorVariableAnalysis("town", data, TRUE, 2)$town
  expect_equal(setNames(top$Count, top$Value), c(c = 3, b = 2, `(Other)` = 2, `(Missing)` = 1))
  expect_equal(sum(top$Percent), 100)
})

test_that("tests of shape agree with published results", {
  skewness <- KivoAgostinoTest(c(2, 8, 0, 4, 1, 9, 9, 0))
  expect_equal(unname(skewness$statistic[2]), 0.4462638537)
  expect_equal(skewness$p.value, 0.6554066631)
  kurtosis <- KivoAnscombeTest(0:19, "less")
  expect_equal(unname(kurtosis$statistic[2]), -1.7058104152)
  expect_equal(kurtosis$p.value, 0.0880433833 / 2)
  # Two values in equal numbers have the lightest tails there can be.
  expect_lt(KivoBonettTest(rep(0:1, 50), "less")$p.value, 1e-6)
  rows <- KivoTestEach(data.frame(a = 1:9, b = 1), KivoAgostinoTest)
  expect_equal(rows$Error, c("", "All values are equal."))
})

test_that("a variable without any value, and a group without a name, are described, too", {
  data <- data.frame(none = NA_real_, x = 1:3, group = c("a", NA, NA))
  found <- KivoSummaryStats(dplyr::group_by(data, group), c(mean = TRUE))[[1]]
  expect_equal(found$Mean, c(NA, NA, 1, 2.5))
  expect_equal(shown_lines(found)[3:4], c("|NA|0|2|", "x|a|1|0|1.0000"))
  expect_equal(names(KivoSummaryStats(data["x"])[[1]]), c("Variable", "N", "Missing"))
})
