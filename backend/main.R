# Answers the workbench's requests, one after the other, for as long as its input is open.
local({
  # Where this session's files are is nothing that the programs which it starts should use: they may live on.
  Sys.unsetenv("TMPDIR")
  backend <- new.env(parent = asNamespace("Kivora"))
  backend$folder <- getwd()
  for (file in list.files("R", full.names = TRUE)) sys.source(file, backend)
  backend$serve()
})
