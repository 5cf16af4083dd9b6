# A split dataset is analysed group by group: the code runs once for each, on the group's rows under the dataset's
# own name. Whatever makes, changes or saves a dataset runs once, on the whole.

run_by_group <- function(code, request, output) {
  name <- request$datasetName
  groups <- if (!identical(request$splitIgnore, "TRUE") && nzchar(name %||% "")) split_groups(name)
  if (!length(groups) || any(vapply(code$expressions, works_on_whole, NA, name))) return(run_expressions(code, output))

  whole <- get_dataset(name)
  on.exit(put_dataset(name, whole))
  for (i in seq_along(groups)) {
    output$show("html", element("h2", escape(names(groups)[i])))
    close_pages()
    rows <- vctrs::vec_slice(whole, groups[[i]])
    put_dataset(name, rows)
    run_expressions(code, output)
    if (!identical(get0(name, globalenv()), rows)) {
      output$say("warning", paste0("Changes to `", name, "` are not kept while it is split. Remove the split first.\n"))
    }
  }
}

saving <- "^(Kivosave.*|save|saveRDS|fwrite|write[._].*|write)$"
loading <- c("KivoLoadRefresh", "KivoLoadRefreshDataframe")

# `local` tells that plain assignments don't reach the dataset.
works_on_whole <- function(code, name, local = FALSE) {
  if (!is.call(code)) return(FALSE)
  called <- if (is.call(code[[1]])) as.character(code[[1]])[3] else as.character(code[[1]])
  # With FALSE it shows nothing anew.
  if (called %in% loading) return(!any(vapply(as.list(code)[-1], identical, NA, FALSE)))
  if (grepl(saving, called)) return(TRUE)
  if (called %in% c("rm", "remove")) return(name %in% unlist(lapply(as.list(code)[-1], as.character)))
  if (called %in% c("<-", "=", "<<-") && changed_object(code[[2]], local && called != "<<-") == name) return(TRUE)
  local <- local || called %in% c("local", "function", "with", "within")
  any(vapply(as.list(code)[-1], works_on_whole, NA, name, local))
}

# The object of the session that an assignment to this target changes, or "".
changed_object <- function(target, local) {
  while (is.call(target)) {
    if (identical(target[[2]], quote(.GlobalEnv))) return(as.character(target[[3]]))
    target <- target[[2]]
  }
  if (local) "" else as.character(target)
}
