# Programs that R waits for. By itself it hears no Stop meanwhile, nor does the program. With a time limit it does, but may
# then miss that a program has ended, and wait for ever.

hearing_stop <- function(run) {
  last <- length(body(run))
  body(run)[[last]] <- bquote(
    if (timeout || grepl("&\\s*$", command) || .(is_copy)()) .(body(run)[[last]])
    else .(wait_for_program)(command, intern)
  )
  run
}

wait_for_program <- function(command, intern) {
  printed <- if (intern) tempfile("printed-", tempdir(check = TRUE)) else ""
  on.exit(unlink(printed))
  program <- start_program("/bin/sh", c("-c", command), stdout = printed, stderr = "")
  tryCatch(program$wait(), interrupt = function(interrupt) {
    program$interrupt()
    # A shell that runs several waits for them.
    program$wait(1000)
    program$kill_tree()
    rlang::interrupt()
  })
  status <- program$get_exit_status()
  if (status == 127 && intern) stop(simpleError("error in running command", sys.call(-1)))
  if (status == 127) warning(simpleWarning("error in running command", sys.call(-1)))
  if (!intern) return(invisible(status))
  lines <- readLines(printed, warn = FALSE)
  if (status == 0) return(lines)
  warning(simpleWarning(paste0("running command '", command, "' had status ", status), sys.call(-1)))
  structure(lines, status = status)
}
