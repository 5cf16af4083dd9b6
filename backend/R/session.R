# The R session that the user's code runs in.

session <- new.env(parent = emptyenv())
session$datasets <- character()

# Generated code counts on these. The order decides whose verbs win: dplyr's do.
attached <- c("plyr", "MASS", "ggplot2", "stringr", "dplyr")

start_session <- function() {
  listen(tell_window)
  attachNamespace("Kivora")
  for (package in attached) {
    suppressWarnings(suppressPackageStartupMessages(require(package, character.only = TRUE, quietly = TRUE)))
  }
  set_options()
  # However the session ends, the user sees what it had to say.
  reg.finalizer(session, function(session) say_farewell(), onexit = TRUE)
}

set_options <- function() {
  repositories <- getOption("repos")
  repositories[repositories == "@CRAN@"] <- "https://cloud.r-project.org"
  options(
    width = 80, repos = repositories, keep.source = TRUE, warn = 0, help_type = "text", pager = print_files,
    menu.graphics = FALSE
  )
}

print_files <- function(files, header, title, delete.file) {
  for (file in files) {
    # Bold and underlined letters are written twice, with a backspace in between.
    writeLines(gsub(".\b", "", readLines(file, encoding = "UTF-8")))
    if (delete.file) unlink(file)
  }
}

tell_window <- function(message) {
  if (identical(message$type, "rccolprop")) session$datasets <- union(session$datasets, message$name)
  send(message)
}

open_datasets <- function() session$datasets

say_farewell <- function() {
  if (is.null(session$running)) return()
  session$running()
}

`%||%` <- function(value, default) if (is.null(value)) default else value
