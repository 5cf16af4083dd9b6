test_that("levels that no row has are left out, and contrasts stay", {
  data <- data.frame(town = factor(c("a", "b", NA)), kind = factor(1:3, 1:4), size = 1:3)
  contrasts(data$town) <- contr.sum(2)
  used <- KivoDropLevels(data)
  expect_identical(used[-2], data[-2])
  expect_identical(levels(used$kind), c("1", "2", "3"))
  contrasts(data$kind) <- contr.sum(4)
  expect_warning(KivoDropLevels(data), "contrasts dropped from factor kind")
})
