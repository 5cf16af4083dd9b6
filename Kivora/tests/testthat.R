library(testthat)
library(Kivora)

test_check("Kivora")
