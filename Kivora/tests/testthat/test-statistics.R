test_that("a sample's shape and the error of its mean leave missing values out", {
  # About the mean of 5, the second to fourth moments are 10.8, 32.4 and 291.6.
  x <- c(2, 2, 5, NA, 11, 5)
  expect_equal(KivoSkewness(x, na.rm = TRUE), 32.4 / 10.8^1.5)
  expect_equal(KivoKurtosis(x, na.rm = TRUE), 2.5)
  expect_equal(kivostderr(x), sqrt(2.7))
})
