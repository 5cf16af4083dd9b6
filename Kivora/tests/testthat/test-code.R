# What this finds would otherwise show once somebody comes to that line. Its notes on variables take columns for them.
test_that("all functions that are called exist, and take what they are given", {
  backend <- new.env(parent = asNamespace("Kivora"))
  backend$folder <- test_path("../../../backend")
  for (file in list.files(file.path(backend$folder, "R"), full.names = TRUE)) sys.source(file, backend)
  notes <- character()
  for (code in list(asNamespace("Kivora"), backend)) {
    codetools::checkUsageEnv(code, report = function(note) notes <<- c(notes, note))
  }
  expect_identical(grep("global function|possible error", notes, value = TRUE), character())
})

test_that("no function takes the name of another", {
  defined <- unlist(lapply(list.files(test_path(c("../../R", "../../../backend/R")), full.names = TRUE), function(file) {
    lapply(parse(file), function(code) if (is.call(code) && identical(code[[1]], quote(`<-`))) deparse(code[[2]]))
  }))
  expect_identical(defined[duplicated(defined)], character())
})

test_that("who lacks a package reads whether to install it, to wait for it, or to restart R", {
  library <- withr::local_tempdir()
  writeLines('{"packages": {"fst": "coming", "C50": false}}', file.path(library, "found.json"))
  dir.create(file.path(library, "newer", "klaR"), recursive = TRUE)
  expect_match(lacking_packages("fst", library), "being installed")
  expect_match(lacking_packages("klaR", library), "Press Restart R")
  expect_match(lacking_packages(c("C50", "pzfx"), library), 'install.packages(c("C50", "pzfx"))', fixed = TRUE)
})
