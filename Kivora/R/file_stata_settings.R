# What a file of Stata holds beside the data: what `char`, `note` and commands such as xtset keep there, by which
# variables the rows are sorted, and how the sets of value labels are called. haven passes over all of that.

# Tells of each variable, by its place, which settings it has and which set of labels.
read_stata_settings <- function(file, names) {
  parts <- split_stata(file)
  if (is.null(parts)) {
    if (has_older_settings(file)) note_lost("settings of Stata")
    return()
  }
  settings <- list()
  for (entry in split_entries(parts$characteristics)) {
    texts <- vapply(c(8, 137, 266), function(skip) text_until_zero(entry[-seq_len(skip)]), "")
    settings[[texts[1]]][texts[2]] <- texts[3]
  }
  sets <- named_sets(parts)
  used <- split_names(parts$value_label_names)
  order <- readBin(between_tags(parts$sortlist), "integer", length(names), 2, signed = FALSE, endian = "little")
  list(
    dataset = settings[["_dta"]], variables = unname(settings[names]), types = stata_types(parts), sets = used,
    sorted = order[order > 0], others = sets[!names(sets) %in% used]
  )
}

named_sets <- function(parts) {
  sets <- split_entries(parts$value_labels, 132)
  setNames(sets, vapply(sets, function(set) text_until_zero(set[-(1:9)]), ""))
}

write_stata_settings <- function(data, file, request) {
  parts <- split_stata(file)
  if (is.null(request$settings) || is.null(parts)) return()
  old <- request$settings
  from <- trace_columns(request$before, request$now, trace_rows(request$before, request$now))
  settings <- list(
    dataset = old$dataset, variables = old$variables[from], types = old$types[from],
    sets = ifelse(is.na(from), "", old$sets[from]), sorted = match(old$sorted, from), others = old$others
  )
  entries <- Map(setting_entries, c("_dta", names(data)), c(list(old$dataset), settings$variables))
  parts$characteristics <- tagged("characteristics", unlist(entries))
  if (!anyNA(settings$sorted) && is_sorted(data[settings$sorted])) {
    numbers <- c(settings$sorted, rep(0, length(data) + 1 - length(settings$sorted)))
    parts$sortlist <- tagged("sortlist", writeBin(as.integer(numbers), raw(), 2, endian = "little"))
  }
  join_stata(narrow_numbers(name_sets(parts, settings), settings$types), file)
  if (!is.null(request$datasetName)) note_file(request$datasetName, list(settings = settings))
}

setting_entries <- function(variable, settings) {
  unlist(Map(function(name, text) {
    contents <- c(name_field(variable), name_field(name), charToRaw(enc2utf8(text)), as.raw(0))
    tagged("ch", c(as_bytes(length(contents)), contents))
  }, names(settings), settings))
}

# Empty texts come first there, and missing numbers last.
is_sorted <- function(data) {
  keys <- lapply(unname(as.list(data)), function(column) {
    if (is.character(column)) replace(as.vector(column), is.na(column), "") else as.vector(unclass(column))
  })
  !length(keys) || identical(do.call(order, c(keys, method = "radix")), seq_along(keys[[1]]))
}

# haven gives each variable a set of labels of its own. Those that are still alike become one again, under its old name.
name_sets <- function(parts, settings) {
  sets <- named_sets(parts)
  used <- split_names(parts$value_label_names)
  own <- used
  shared <- list()
  labelled <- which(own != "" & settings$sets != "")
  groups <- split(labelled, settings$sets[labelled])
  for (name in names(groups)) {
    owners <- groups[[name]]
    labels <- lapply(sets[own[owners]], function(set) set[-(10:138)])
    alike <- match(labels, labels)
    owners <- owners[alike == which.max(tabulate(alike))]
    if (name %in% own[-owners]) next
    shared[[name]] <- replace(sets[[own[owners[1]]]], 10:138, name_field(name))
    used[owners] <- name
  }
  sets <- c(sets[names(sets) %in% setdiff(used, names(shared))], shared)
  sets <- c(sets, settings$others[!names(settings$others) %in% names(sets)])
  parts$value_labels <- tagged("value_labels", unlist(sets))
  parts$value_label_names <- tagged("value_label_names", unlist(lapply(used, name_field)))
  parts
}

# Whether `char` or a command has kept anything in a file of an earlier Stata.
has_older_settings <- function(file) {
  bytes <- readBin(file, "raw", file.size(file))
  if (bytes[1] == charToRaw("<")) return(length(grepRaw("<characteristics><ch>", bytes, fixed = TRUE)) > 0)
  if (!as.integer(bytes[1]) %in% 110:115) return(FALSE)
  count <- readBin(bytes[5:6], "integer", 1, 2, FALSE, endian = if (bytes[2] == 1) "big" else "little")
  # Type, name, sort order, format, set of labels and label of each variable stand before.
  each <- 1 + 33 + 2 + (if (bytes[1] <= 113) 12 else 49) + 33 + 81
  bytes[109 + each * count + 2 + 1] == 1
}
