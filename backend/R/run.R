# Runs R text expression by expression, as at R's prompt.

run_expressions <- function(code, output) {
  failed <- character()
  leaving_out <- FALSE
  # Tells so once for all the code that stands together.
  leave_out <- function(name) {
    text <- paste0("The code that needs `", name, "` is left out, because that could not be made.")
    if (!leaving_out) output$say("message", text)
    leaving_out <<- TRUE
    FALSE
  }
  run <- function(expression) {
    missing <- packages_to_install(list(expression))
    if (length(missing)) return(output$say("error", lacking_packages(missing)))
    # Another object of that name would be taken in its place.
    found <- Filter(function(name) exists(name, globalenv()), intersect(names_read(expression), failed))
    if (length(found)) return(leave_out(found[1]))
    outcome <- run_expression(expression, output, failed)
    if (is.character(outcome)) return(leave_out(outcome))
    leaving_out <<- FALSE
    outcome
  }

  for (i in seq_along(code$expressions)) {
    expression <- code$expressions[[i]]
    if (length(pictures$devices) && !may_draw(expression)) output$show_pictures()
    output$begin(code$texts[i])
    # What could not be made is not there to be removed either.
    if (length(failed) && is_call_of(expression, "rm")) expression <- call("suppressWarnings", expression)
    if (isTRUE(run(expression))) failed <- setdiff(failed, names_made(expression))
    else failed <- union(failed, setdiff(names_made(expression), open_datasets()))
    output$end()
  }
}

absences <- c("object '%s' not found", "There is no dataset called \"%s\".")

# Gives whether the expression ran without an error, or which of the objects that could not be made it lacked.
run_expression <- function(expression, output, failed) {
  warnings <- warning_counter(output)
  fail <- function(text) {
    warnings$close()
    output$say("error", text)
    FALSE
  }
  withRestarts(
    tryCatch(
      withCallingHandlers(
        {
          allowInterrupts({
            result <- withVisible(eval(expression, globalenv()))
            if (result$visible) print_value(result$value)
          })
          warnings$close()
          TRUE
        },
        message = function(message) show_message(message, output),
        warning = function(warning) show_warning(warning, warnings),
        error = function(error) session$traceback <- calls_in_code(sys.calls())
      ),
      error = function(error) {
        lacking <- Filter(function(name) any(endsWith(conditionMessage(error), sprintf(absences, name))), failed)
        if (length(lacking)) lacking else fail(condition_text("Error", error))
      },
      interrupt = function(interrupt) {
        fail("Stopped.\n")
        invokeRestart("end_script")
      }
    ),
    # Without a prompt to go back to, R would end the session.
    abort = function() FALSE
  )
}

# The calls that led to an error, the innermost first, without those of this program and of R's error handling.
calls_in_code <- function(calls) {
  # The code runs below the first of these, and its value prints below the second.
  ours <- c(quote(eval(expression, globalenv())), quote(source(value)))
  first <- max(0, which(vapply(calls, function(call) any(vapply(ours, identical, NA, call)), NA))) + 1
  handling <- which(vapply(calls, is_call_of, NA, ".handleSimpleError"))
  last <- min(handling, length(calls)) - 1
  lapply(rev(calls[seq_len(last)][-seq_len(first - 1)]), deparse, nlines = 5)
}

print_value <- function(value) {
  if (inherits(value, "htmlwidget")) {
    return(message("The results show no interactive pictures. Write it to a file: htmlwidgets::saveWidget()."))
  }
  # data.table leaves out what `:=` gives where it finds that nobody but R asks for it, which it tells by this name.
  source <- function(value) if (isS4(value)) methods::show(value) else print(value)
  source(value)
}

show_message <- function(message, output) {
  # R's own way is right where the user's code sent messages elsewhere with sink(), and in a copy of the session.
  if (sink.number("message") != 2 || is_copy()) return()
  # What packages say of themselves when they are attached is no result.
  if (!inherits(message, "packageStartupMessage")) output$say("message", message_text(message))
  tryInvokeRestart("muffleMessage")
}

# The messages of tidyverse packages come without their line end.
message_text <- function(message) {
  paste0(words_of(message), if (inherits(message, "rlang_message")) "\n")
}

# Data of old files bring bytes along that no text function takes, and packages conditions without a text.
words_of <- function(condition) as_utf8(paste(conditionMessage(condition), collapse = "\n"))

show_warning <- function(warning, warnings) {
  # R itself turns the warning into an error when this option says so.
  if (getOption("warn") >= 2) return()
  if (getOption("warn") >= 0 && !is_for_authors(warning)) warnings$add(warning)
  tryInvokeRestart("muffleWarning")
}

# Leaves out a warning that repeats the last one. Of those that differ in nothing but figures it shows the first, and
# how many more there were: tuning a model can bring one for every try.
warning_counter <- function(output) {
  latest <- ""
  kinds <- character()
  more <- 0
  list(
    add = function(warning) {
      if (!nzchar(latest)) session$warnings <- list()
      if (length(session$warnings) < getOption("nwarnings")) {
        session$warnings[words_of(warning)] <- list(call_in_code(warning))
      }
      # Each layer of a chart tells of the same rows.
      text <- sub("^(Removed [0-9]+ row)s? .*", "\\1", words_of(warning))
      if (text == latest) return()
      latest <<- text
      kind <- gsub("[0-9]+", "", text)
      if (kind %in% kinds) {
        more <<- more + 1
      } else {
        kinds <<- c(kinds, kind)
        output$say("warning", condition_text("Warning", warning))
      }
    },
    close = function() {
      these <- if (length(kinds) > 1) "these" else "this"
      if (more) output$say("warning", paste0("And ", more, " more like ", these, ".\n"))
      more <<- 0
    }
  )
}

# That a package calls outdated functions is nothing that its users can change, nor that a system has no service that
# tells R the time zone, or no display.
is_for_authors <- function(warning) {
  message <- words_of(warning)
  grepl("'timedatectl'|Tk is not available", message) ||
    inherits(warning, "lifecycle_warning_deprecated") && grepl("likely used in the", message)
}

# As R writes it, without the calls of this program, and with what it means where people may not know.
condition_text <- function(kind, condition) {
  message <- words_of(condition)
  paste0(reported_text(kind, message, call_in_code(condition)), explain(message))
}

call_in_code <- function(condition) {
  call <- conditionCall(condition)
  if (!is_call_of(call, c("eval", "withVisible"))) call
}

reported_text <- function(kind, message, call) {
  if (is.null(call)) return(paste0(kind, ": ", message, "\n"))
  call <- as_utf8(deparse(call, nlines = 1)[1])
  gap <- if (nchar(call) + nchar(sub("\n.*", "", message)) > 60) "\n  " else " "
  paste0(kind, " in ", call, " :", gap, message, "\n")
}
