# Answers the workbench's requests, one after the other, for as long as its input is open.
local({
  backend <- new.env(parent = asNamespace("Kivora"))
  backend$folder <- getwd()
  for (file in list.files("R", full.names = TRUE)) sys.source(file, backend)
  backend$serve()
})
