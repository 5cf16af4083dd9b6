# R's help pages: in the person's browser or, where there is none, as text.

help_server <- new.env(parent = emptyenv())

show_help <- function(request) {
  pages <- tryCatch(eval(parse(text = request$cmd), globalenv()), error = identity)
  if (inherits(pages, "error")) {
    return(send(list(type = "error_dialog", message = "No help found", error = conditionMessage(pages))))
  }
  paths <- as.character(pages)
  if (inherits(pages, "help_files_with_topic") && length(paths) && has_browser()) {
    return(utils::browseURL(help_address(paths, attr(pages, "topic"))))
  }
  print(pages)
  send(list(type = "rhelp", message = take_printed()))
}

has_browser <- function() {
  if (settings$help_server == "R_none") return(FALSE)
  on_screen <- nzchar(Sys.getenv(c("DISPLAY", "WAYLAND_DISPLAY", "BROWSER")))
  .Platform$OS.type == "windows" || Sys.info()[["sysname"]] == "Darwin" || any(on_screen)
}

help_address <- function(paths, topic) {
  package <- basename(dirname(dirname(paths)))
  page <- if (length(paths) == 1) paste0(package, "/html/", basename(paths), ".html")
  else paste0("NULL/help/", utils::URLencode(topic, reserved = TRUE))
  paste0("http://127.0.0.1:", help_port(), "/library/", page)
}

# The pages come from an R process of their own: this one cannot serve them while it runs the user's code.
help_port <- function() {
  if (is.null(help_server$process) || !help_server$process$is_alive()) {
    serve <- sprintf(
      "cat(tools::startDynamicHelp(TRUE), '\\n'); while (tools::pskill(%d, 0)) Sys.sleep(2)", Sys.getpid()
    )
    help_server$process <- processx::process$new(
      file.path(R.home("bin"), "Rscript"), c("--vanilla", "-e", serve), stdout = "|"
    )
    help_server$process$poll_io(10000)
    help_server$port <- trimws(help_server$process$read_output_lines(1))
  }
  help_server$port
}
