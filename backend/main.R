# Answers the workbench's requests, one after the other, for as long as its input is open.
local({
  script <- sub("^--file=", "", grep("^--file=", commandArgs(), value = TRUE))
  backend <- new.env(parent = asNamespace("Kivora"))
  for (file in list.files(file.path(dirname(script), "R"), full.names = TRUE)) sys.source(file, backend)
  backend$serve()
})
