# Writes datasets to files.

# Writes a dataset back to its file, or to a file written the same way.
KivosaveDataset <- function(fullpathfilename, filetype, newWorksheetName = NULL, dataSetNameOrIndex) {
  origin <- get_note(dataSetNameOrIndex, "file")
  same <- identical(origin$file_path, fullpathfilename)
  request <- if (same) origin else list(wsName = newWorksheetName)
  save_dataset(dataSetNameOrIndex, fullpathfilename, filetype, request)
}

# `processit` asks to leave out the empty cells of a blank dataset; its frame never has any.
KivosaveAsDataset <- function(fullpathfilename, filetype, newWorksheetName = NULL, dataSetNameOrIndex,
                              processit = FALSE) {
  save_dataset(dataSetNameOrIndex, fullpathfilename, filetype, list(wsName = newWorksheetName))
}

save_dataset <- function(name, path, type, request) {
  tryCatch(
    {
      format <- find_format(type)
      if (is.null(format$write)) stop("Files of this kind can only be read. Choose another kind.")
      request$wsName <- request$wsName %||% name
      request$csv_sep <- request$csv_sep %||% format$csv_sep
      data <- fit_to_format(name, format)
      replace_file(path, type, function(file) format$write(data, file, request))
      note_saved(name)
    },
    error = function(problem) {
      stop("Can't save \"", basename(path), "\": ", conditionMessage(problem), call. = FALSE)
    }
  )
}

# The old file stays whole until the new one is complete.
replace_file <- function(path, type, write) {
  target <- if (file.exists(path)) normalizePath(path) else path
  if (file.exists(target) && file.access(target, 2) != 0) stop("The file is write-protected.")
  new <- tempfile(".kivora-", dirname(target), paste0(".", tolower(type)))
  on.exit(unlink(new))
  fail <- function(problem) {
    check_room(dirname(target))
    stop(conditionMessage(problem))
  }
  # Writers only warn when they cut texts short.
  tryCatch(write(new), error = fail, warning = fail)
  if (!file.exists(new)) stop("R wrote no file.")
  check_room(dirname(target))
  if (file.exists(target)) Sys.chmod(new, file.mode(target), use_umask = FALSE)
  problem <- "the file can't be replaced."
  renamed <- withCallingHandlers(file.rename(new, target), warning = function(warning) {
    problem <<- conditionMessage(warning)
    invokeRestart("muffleWarning")
  })
  if (!renamed) stop(problem)
  invisible()
}

# Several writers leave half a file on a full disk and don't say so. Then there is no room for one more block.
check_room <- function(folder) {
  block <- tempfile(".kivora-", folder)
  on.exit(unlink(block))
  written <- tryCatch(writeBin(raw(4096), block), error = identity, warning = identity)
  if (!file.exists(block)) stop("The folder \"", folder, "\" is gone or write-protected.")
  if (inherits(written, "condition") || file.size(block) < 4096) stop("The disk is full.")
}

# The frame as the format can hold it, under the headers of the file that it came from.
fit_to_format <- function(name, format) {
  data <- plain_frame(get_dataset(name))
  codes <- if (isTRUE(format$coded)) get_note(name, "codes")
  for (column in names(data)) {
    values <- data[[column]]
    if (is.numeric(values) && any(abs(values[is.finite(values)]) > format$largest)) {
      stop("Files of this kind can't hold numbers as large as those of \"", column, "\". Choose another kind.")
    }
    if (inherits(values, format$lacks %||% "")) values <- as_texts(values)
    data[[column]] <- if (isTRUE(format$coded)) with_codes(values, codes[[column]]) else values
  }
  known <- get_note(name, "headers")
  headers <- vapply(names(data), function(column) known[[column]] %||% column, "")
  names(data) <- fit_names(headers, names(data), format)
  data
}

as_texts <- function(column) if (inherits(column, "POSIXct")) time_texts(column) else cell_texts(column)

fit_names <- function(headers, names, format) {
  if (is.null(format$barred)) return(headers)
  usable <- grepl("^[[:alpha:]]", headers) & !grepl(format$barred, headers)
  fitting <- sub("^[^[:alpha:]]", "v", ifelse(usable, headers, names))
  fitting <- gsub(format$barred, "_", substr(fitting, 1, format$longest))
  again <- which(duplicated(tolower(fitting)))
  fitting[again] <- paste0(substr(fitting[again], 1, format$longest - 5), "_", again)
  fitting
}

# Statistics packages keep groups as numbers with labels. Those that the file had are used again.
with_codes <- function(column, codes) {
  label <- attr(column, "label", exact = TRUE)
  if (is.logical(column)) return(haven::labelled(as.numeric(column), c("FALSE" = 0, "TRUE" = 1), label))
  if (!is.factor(column)) {
    fits <- length(codes) && typeof(codes) == typeof(column) && !is.object(column)
    return(if (fits) haven::labelled(column, codes, label) else column)
  }
  new <- setdiff(levels(column), names(codes))
  if (is.character(codes)) codes <- c(codes, setNames(new, new))
  else codes <- c(codes, setNames(max(0, codes) + seq_along(new), new))
  # A factor without levels has no values either.
  if (length(codes)) haven::labelled(unname(codes[levels(column)])[column], codes, label) else as.numeric(column)
}
