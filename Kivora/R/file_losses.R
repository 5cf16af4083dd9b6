# These hold the labels of variables.
labelled_formats <- c("SAV", "ZSAV", "DTA", "SAS7BDAT", "XPT", "RDATA", "RDA", "RDS", "PARQUET", "FEATHER")

# What files of a kind can't hold of a dataset, in words for the person who is about to save it as one.
KivoLostInFile <- function(dataSetNameOrIndex, filetype) {
  data <- plain_frame(get_dataset(dataSetNameOrIndex))
  type <- toupper(filetype)
  format <- file_formats()[[type]]
  has_label <- function(column) !is.null(attr(column, "label", exact = TRUE))
  # Groups that are numbered from 1 get these numbers anywhere.
  has_codes <- function(name) {
    codes <- get_note(dataSetNameOrIndex, "codes")[[name]]
    is.factor(data[[name]]) && !is.null(codes) && !all(codes == seq_along(codes))
  }
  # Where the file doesn't tell groups from texts, they come back in the order of the alphabet.
  no_order <- type == "CSVY" || "factor" %in% format$texts
  has_order <- function(column) is.ordered(column) || is.factor(column) && is.unsorted(levels(droplevels(column)))
  # Where it doesn't tell numbers from texts either, the codes 1.10 and 1.1 come back as the same.
  is_misread <- function(column) {
    texts <- if (is.factor(column)) levels(column) else if (is.character(column)) unique(column)
    meant <- guess_type(texts, intersect("numeric", format$texts))
    is.numeric(meant) && (is.factor(column) || !identical(as_texts(meant), texts))
  }
  headers <- file_headers(dataSetNameOrIndex)
  fitting <- fit_names(headers, names(data), format)
  misnamed <- setdiff(names(data)[fitting != headers], fitting)
  source <- get_note(dataSetNameOrIndex, "kinds")$type
  knows_reasons <- is.null(source) || source == type || all(c(source, type) %in% c("SAV", "ZSAV"))
  c(
    if (!type %in% labelled_formats && any(vapply(data, has_label, NA))) "the labels of variables",
    if (!length(format$codes) && any(vapply(names(data), has_codes, NA))) "the codes of groups",
    if (no_order && any(vapply(data, has_order, NA))) "the order of groups",
    if (any(vapply(data, is_misread, NA))) "the types of groups and codes that look like numbers",
    if (!knows_reasons) "the reasons for missing values",
    if (length(misnamed)) paste("names such as", misnamed[1])
  )
}
