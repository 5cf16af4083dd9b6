test_that("documents of earlier versions run as they did", {
  sizes <- data.frame(size = rep(1:20 / 10, each = 2), side = rep(1:2, 20))
  test <- wilcox.test(size ~ side, sizes, conf.int = TRUE, exact = FALSE, tol.root = 1e-9 * sd(sizes$size))
  expect_identical(unname(KivoZeroLocation(test, sizes$size)$estimate), 0)
  expect_equal(KivoBinWidth(as.Date("2024-02-28") + 0:20, 9), 3)
})
