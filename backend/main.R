# Answers the workbench's requests, one after the other, for as long as its input is open.
local({
  # What the person has set for R may hide the program's own library, and the letters of most languages.
  .libPaths(c(normalizePath("../library", mustWork = FALSE), .libPaths()))
  Sys.unsetenv("LC_ALL")
  for (locale in c("C.UTF-8", "en_US.UTF-8"))
    if (!l10n_info()$`UTF-8`) suppressWarnings(Sys.setlocale("LC_CTYPE", locale))
  # Where this session's files are is nothing that the programs which it starts should use: they may live on.
  Sys.unsetenv("TMPDIR")
  backend <- new.env(parent = asNamespace("Kivora"))
  backend$folder <- getwd()
  for (file in list.files("R", full.names = TRUE)) sys.source(file, backend)
  backend$serve()
})
