# Programs that R starts and waits for. Meanwhile it hears no Stop, nor does the program. Only where R waits with a time limit
# does it hand one on. The shell that the program runs in then ends with a status of its own.

telling_shell <- "trap 'exit 130' INT\n"

hearing_stop <- function(run) {
  last <- length(body(run))
  body(run)[[last]] <- bquote({
    # R sets no limit to what runs in the background.
    if (!grepl("&\\s*$", command)) {
      command <- paste0(.(telling_shell), command)
      if (!timeout) timeout <- 1e9
    }
    .(wait_for_program)(.(body(run)[[last]]))
  })
  run
}

wait_for_program <- function(result) {
  # One that came just before would have to wait, too.
  Sys.sleep(1e-6)
  problem <- NULL
  result <- withCallingHandlers(result, warning = function(warning) {
    problem <<- conditionMessage(warning)
    tryInvokeRestart("muffleWarning")
  })
  if (identical(attr(result, "status") %||% result, 130L)) rlang::interrupt()
  # It may name the command.
  if (length(problem)) warning(simpleWarning(sub(telling_shell, "", problem, fixed = TRUE), sys.call(-1)))
  if (is.character(result)) result else invisible(result)
}
