# Plots become SVG files. The page stays open after it was shown, so that lines() can still add to it.

pictures <- new.env(parent = emptyenv())
pictures$devices <- list()
pictures$size <- c(1000, 600) / 96

# Calls `react` before a plot begins a new page.
on_new_page <- function(react) {
  setHook("before.plot.new", function(...) if (starts_page()) react(), "replace")
  setHook("before.grid.newpage", function(...) react(), "replace")
}

# With par(mfrow) or layout(), several plots share a page.
starts_page <- function() {
  grDevices::dev.cur() == 1 || graphics::par("page")
}

# Gives later plots the size in pixels. A clean page forgets what par() and earlier plots left behind.
prepare_page <- function(width, height, clean) {
  size <- c(width, height) / 96
  if (clean || !identical(size, pictures$size)) close_pictures()
  pictures$size <- size
}

close_pictures <- function() {
  for (device in pictures$devices) {
    if (device$number %in% grDevices::dev.list()) grDevices::dev.off(device$number)
  }
  pictures$devices <- list()
}

open_device <- function(width = pictures$size[1], height = pictures$size[2]) {
  read <- svglite::svgstring(width, height)
  device <- list2env(list(read = read, shown = character(), number = grDevices::dev.cur()))
  pictures$devices <- c(pictures$devices, device)
}

drawn_pages <- function() {
  unlist(lapply(pictures$devices, function(device) device$read()))
}

# Saves the pages that changed since the last call; gives the paths of their files.
take_pictures <- function() {
  paths <- character()
  for (device in pictures$devices) {
    pages <- unclass(device$read())
    known <- device$shown[seq_along(pages)]
    new <- pages[(is.na(known) | pages != known) & has_drawing(pages)]
    paths <- c(paths, vapply(new, save_picture, ""))
    device$shown <- pages
  }
  unname(paths)
}

has_drawing <- function(page) grepl("<g[^>]*>\\s*<[^/]", page)

save_picture <- function(page) {
  folder <- Sys.getenv("KIVORA_PLOTS", file.path(dirname(tempdir()), "kivora-plots"))
  dir.create(folder, showWarnings = FALSE, recursive = TRUE)
  path <- tempfile(format(Sys.time(), "plot-%Y%m%d-%H%M%S-"), folder, ".svg")
  writeLines(page, path, useBytes = TRUE)
  path
}
