# R's help pages: in the person's browser or, where there is none, as text.

help_server <- new.env(parent = emptyenv())

# Without a browser the window runs the call like typed code, which prints the page into the results.
show_help <- function(request) {
  pages <- try(eval(parse(text = request$cmd), globalenv()), silent = TRUE)
  found <- inherits(pages, "help_files_with_topic") && length(pages)
  if (found && has_browser()) utils::browseURL(help_address(pages))
  else send(list(type = "rhelp", cmd = request$cmd))
}

has_browser <- function() {
  on_screen <- nzchar(Sys.getenv(c("DISPLAY", "WAYLAND_DISPLAY", "BROWSER")))
  settings$help_server != "R_none" && (.Platform$OS.type == "windows" || any(on_screen))
}

# Of pages in several packages, the first describes the function that R finds.
help_address <- function(pages) {
  package <- basename(dirname(dirname(pages[1])))
  paste0("http://127.0.0.1:", help_port(), "/library/", package, "/html/", basename(pages[1]), ".html")
}

# All users of the machine can see which address a browser is started with, so those of R's pages count once only.
with_ticket <- function(url) {
  # The address may be what starts the server whose port is asked for here.
  force(url)
  pages <- paste0("http://127.0.0.1:", help_server$port, "/")
  if (is.null(help_server$port) || !startsWith(url, pages)) return(url)
  ticket <- tempfile("ticket")
  writeLines(substring(url, nchar(pages)), ticket)
  paste0(pages, basename(ticket))
}

# The pages come from an R process of their own: this one cannot serve them while it runs the user's code.
help_port <- function() {
  if (is.null(help_server$process) || !help_server$process$is_alive()) {
    help_server$process <- start_program(
      file.path(R.home("bin"), "Rscript"), c("--vanilla", file.path(folder, "helpServer.R"), Sys.getpid(), tempdir()),
      stdout = "|"
    )
    help_server$port <- as.integer(read_line(help_server$process))
  }
  help_server$port
}
