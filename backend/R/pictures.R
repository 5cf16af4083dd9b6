# Plots become SVG files. The page stays open after it was shown, so that lines() can still add to it.

pictures <- new.env(parent = emptyenv())
pictures$devices <- list()
pictures$size <- c(1000, 600) / 96

# Light and dark in turn tell groups apart for color-blind people, too. More groups get colors of ggplot2's own.
group_colors <- c("#4682b4", "#d9722e", "#7fcbb8", "#f0cd55", "#54357a", "#7d2230", "#6d7680", "#a3b85c")

# Calls `react` before a plot begins a new page.
on_new_page <- function(react) {
  begin_page <- function() {
    react()
    for (device in pictures$devices) device$steps <- NULL
  }
  setHook("before.plot.new", function(...) if (starts_page()) begin_page(), "replace")
  setHook("before.grid.newpage", function(...) begin_page(), "replace")
}

# With par(mfrow) or layout(), several plots share a page.
starts_page <- function() {
  grDevices::dev.cur() == 1 || graphics::par("page")
}

# Whether this is called out of a function that draws: a warning, say, halfway through a plot.
is_drawing <- function() {
  length(pictures$devices) > 0 && any(vapply(sys.calls(), is_call_of, NA, drawing_functions()))
}

# Gives later plots the size in pixels. A clean page forgets what par() and earlier plots left behind.
prepare_pages <- function(width, height, clean) {
  size <- c(width %||% 1000, height %||% 600) / 96
  if (clean || !identical(size, pictures$size)) close_pages()
  pictures$size <- size
}

close_pages <- function() {
  for (device in pictures$devices) {
    if (is_open(device)) grDevices::dev.off(device$number)
  }
  pictures$devices <- list()
}

# Another device may have taken the number of a closed one.
is_open <- function(device) "devSVG" %in% names(which(grDevices::dev.list() == device$number))

# Results show pictures at about half their size; their text must stay readable there.
text_size <- 1.25

open_device <- function(width = pictures$size[1], height = pictures$size[2]) {
  read <- svglite::svgstring(
    width, height, scaling = text_size, user_fonts = list(symbol = list(symbol = greek_font()))
  )
  # Lets dev.copy() and recordPlot() work.
  grDevices::dev.control("enable")
  number <- grDevices::dev.cur()
  for (earlier in pictures$devices) if (earlier$number == number) earlier$number <- 0
  device <- list2env(list(
    read = read, source = character(), pages = character(), shown = character(), number = number
  ))
  pictures$devices <- c(pictures$devices, device)
}

# The system's symbol font knows other places for the letters, and would measure all of them as blanks.
greek_font <- function() {
  file <- systemfonts::match_font("sans")$path
  list(alias = systemfonts::font_info(path = file)$family, file = file)
}

# The pages drawn so far; an empty one is an empty text. Only those that are new or have changed are looked at again.
read_pages <- function(surely = FALSE) {
  for (device in pictures$devices) {
    if (is_untouched(device) && !surely) next
    # Of a device that was closed before anything was drawn there is nothing to read, and trying it would crash R.
    if (!is_open(device) && isFALSE(environment(device$read)$env$is_closed)) next
    source <- as.vector(device$read())
    changed <- which(!(source == device$source[seq_along(source)]) %in% TRUE)
    device$source <- source
    # A page that ends gets an empty group, which changes nothing in the picture.
    pages <- gsub("<g[^>]*>\\s*</g>\\s*", "", vapply(source[changed], readable, ""))
    device$pages[changed] <- ifelse(grepl("<g", pages, fixed = TRUE), pages, "")
  }
  unlist(lapply(pictures$devices, `[[`, "pages"))
}

# Reading a picture of very many shapes takes far longer than counting the steps in which it was drawn.
is_untouched <- function(device) {
  is_large <- device$number == grDevices::dev.cur() && sum(nchar(device$source, "bytes")) > 3e5
  steps <- if (is_large) length(grDevices::recordPlot()[[1]])
  before <- device$steps
  device$steps <- steps
  is_large && identical(steps, before)
}

# The pages that had changed when they were last read, each only once. The last one of a device can be drawn again.
take_pages <- function() {
  unlist(recursive = FALSE, lapply(pictures$devices, function(device) {
    pages <- device$pages
    known <- (pages == device$shown[seq_along(pages)]) %in% TRUE
    device$shown <- pages
    lapply(which(nzchar(pages) & !known), function(i) {
      list(svg = pages[i], device = if (i == length(pages) && is_open(device)) device$number)
    })
  }))
}

# Gives the file to show. A browser draws each shape anew whenever the picture comes into view, so one of very many
# shapes gets a second file for that.
save_picture <- function(page) {
  path <- tempfile("plot-", plots_folder(), ".svg")
  saved <- FALSE
  on.exit(if (!saved) unlink(path))
  lines <- uncover(page$svg)
  writeLines(lines, path, useBytes = TRUE)
  saved <- TRUE
  if (length(lines) > 5000 && !is.null(page$device)) draw_again(page$device, paste0(path, ".png")) else path
}

# Twice as many pixels as the picture has are sharp on any screen. The browser smooths them; R would take five times as
# long for that.
draw_again <- function(device, path) {
  current <- grDevices::dev.cur()
  on.exit(grDevices::dev.set(current))
  grDevices::dev.set(device)
  plot <- grDevices::recordPlot()
  resolution <- 2 * 96 * text_size
  size <- grDevices::dev.size() * resolution
  grDevices::png(path, size[1], size[2], res = resolution, type = "cairo", antialias = "none")
  # The plot's warnings were shown when it was drawn first.
  tryCatch(suppressWarnings(grDevices::replayPlot(plot)), finally = grDevices::dev.off())
  path
}

# Texts from spreadsheets and old files hold characters and bytes that would make the whole picture unreadable.
readable <- function(page) {
  if (!validEnc(page)) {
    lines <- strsplit(page, "\n", fixed = TRUE, useBytes = TRUE)[[1]]
    Encoding(lines) <- "UTF-8"
    page <- paste(as_utf8(lines), collapse = "\n")
  }
  # R has places of its own for the pieces of large brackets.
  if (grepl("\xef\xa3", page, fixed = TRUE, useBytes = TRUE))
    page <- chartr(intToUtf8(0xf8eb:0xf8fe), "⎛⎜⎝⎡⎢⎣⎧⎨⎩⎪⎮⎞⎟⎠⎤⎥⎦⎫⎬⎭", page)
  gsub("[\\x01-\\x08\\x0b\\x0c\\x0e-\\x1f]", " ", page, perl = TRUE)
}

# Leaves out points that lie under equal ones. Where many rows share few values, the picture is drawn far sooner.
uncover <- function(page) {
  lines <- strsplit(page, "\n", fixed = TRUE)[[1]]
  point <- startsWith(lines, "<circle") & !grepl("opacity", lines, fixed = TRUE)
  covered <- point & duplicated(paste(cumsum(!point), lines), fromLast = TRUE)
  lines[!covered]
}

# It outlives the session, as the results that show the pictures do.
plots_folder <- function() {
  folder <- Sys.getenv("KIVORA_PLOTS", file.path(dirname(dirname(tempdir())), "kivora-plots"))
  dir.create(folder, showWarnings = FALSE, recursive = TRUE)
  folder
}
