# Answers the workbench's requests, one after the other, for as long as its input is open.
local({
  script <- sub("^--file=", "", grep("^--file=", commandArgs(), value = TRUE))
  backend <- new.env(parent = asNamespace("Kivora"))
  backend$folder <- dirname(script)
  for (file in list.files(file.path(backend$folder, "R"), full.names = TRUE)) sys.source(file, backend)
  backend$serve()
})
