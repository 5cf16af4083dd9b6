test_that("survival curves are compared with each of the weights", {
  surv <- survival::Surv
  comparison <- KivoCompareCurves(surv(time, status) ~ celltype, survival::veteran)
  log_rank <- survival::survdiff(surv(time, status) ~ celltype, survival::veteran)
  expect_equal(comparison$p.value[1], pchisq(log_rank$chisq, 3, lower.tail = FALSE))
  # The other figures are those of the package survMisc, which rounds them.
  ovarian <- KivoCompareCurves(surv(futime, fustat) ~ rx, survival::ovarian)
  expect_equal(round(ovarian$p.value[-1], 4), c(0.1665, 0.2230, 0.1924, 0.1867, 0.9540))
  # A single event with more than one at risk.
  few <- KivoCompareCurves(surv(time, status) ~ group, data.frame(time = 1:2, status = 1, group = c("a", "b")))
  expect_equal(few$p.value[c(1, 6)], c(pchisq(1, 1, lower.tail = FALSE), NA))
})
