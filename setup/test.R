# Runs the companion package's tests and writes into the given file how many passed and failed.
results <- as.data.frame(testthat::test_dir(
  "Kivora/tests/testthat", package = "Kivora", load_package = "installed",
  reporter = "summary", stop_on_failure = FALSE
))
failed <- results$failed > 0 | results$error
counts <- list(passed = sum(!failed & !results$skipped), failed = sum(failed))
writeLines(jsonlite::toJSON(counts, auto_unbox = TRUE), commandArgs(TRUE))
quit(status = any(failed))
