# What exported reports need to say the same in R alone as their results did in the workbench.

# Runs the code for each group of a split dataset, on the group's rows under the dataset's own name; or once, when there
# is no split.
KivoByGroup <- function(dataSetNameOrIndex, code) {
  name <- dataSetNameOrIndex
  expressions <- as.list(substitute(code))[-1]
  home <- parent.frame()
  whole <- get_dataset(name)
  on.exit(put_dataset(name, whole))
  groups <- split_groups(name) %||% list(seq_len(nrow(whole)))
  for (i in seq_along(groups)) {
    if (!is.null(names(groups))) show_part(markup_part(element("h2", escape(names(groups)[i]))), NULL)
    put_dataset(name, vctrs::vec_slice(whole, groups[[i]]))
    for (expression in expressions) {
      # A group that has too few rows for it stops no other.
      tryCatch(
        {
          result <- withVisible(eval(expression, home))
          if (result$visible) print_in_report(result$value)
        },
        error = function(problem) message("Error: ", conditionMessage(problem))
      )
    }
  }
}

print_in_report <- function(value) {
  if (!is_report()) return(print(value))
  cat(keep_lines(utils::capture.output(print(value))), sep = "\n")
}

# Exported reports take what is printed for Markdown.
keep_lines <- function(printed) if (length(printed)) c("", "~~~", printed, "~~~", "")

# Runs the Python chunks of a knitted report in one session, so that they can build on each other.
KivoPythonEngine <- function(options) {
  printed <- if (isTRUE(options$eval)) run_python(paste(options$code, collapse = "\n"))
  knitr::engine_output(options, options$code, paste(keep_lines(printed), collapse = "\n"))
}

python <- new.env(parent = emptyenv())

# It ends each answer with a sign that nobody prints.
python_loop <- "
import json, sys, traceback
names = {'__name__': '__main__'}
for line in sys.stdin:
    try:
        exec(json.loads(line), names)
    except BaseException:
        traceback.print_exc(limit=-1)
    print('\\x04', flush=True)
"

run_python <- function(text) {
  if (is.null(python$process) || !python$process$is_alive()) {
    python$process <- processx::process$new(
      Sys.which("python3"), c("-u", "-c", python_loop),
      stdin = "|", stdout = "|", stderr = "2>&1", encoding = "UTF-8", env = c("current", PYTHONIOENCODING = "utf-8")
    )
  }
  request <- charToRaw(paste0(jsonlite::toJSON(text, auto_unbox = TRUE), "\n"))
  while (length(request)) request <- processx::conn_write(python$process$get_input_connection(), request)
  printed <- character()
  while (!any(endsWith(printed, "\x04")) && python$process$is_alive()) {
    python$process$poll_io(-1)
    printed <- c(printed, python$process$read_output_lines())
  }
  printed <- sub("\x04$", "", printed)
  printed[seq_along(printed) < length(printed) | nzchar(printed)]
}
