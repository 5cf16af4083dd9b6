# The file formats, each under its extension in upper case:
#   package  what it needs besides the packages that are always there
#   read     reads the file as the request asks
#   parts    the names of the tables in the file, where there can be several
#   write    writes the data frame; what has none is only read
#   untyped  the file can't tell dates, groups and other texts apart
#   lacks    classes that the format doesn't know: their values are written as text
#   one_way  a file of others would lose something if it were written back: saving asks for a new one
#   barred   what a name can't hold, and `longest` how long it can be
#   largest  the largest number that comes back whole
#   coded    a factor is written as codes with labels
#   csv_sep  the separator, where the extension tells it
file_formats <- function() {
  odd <- c("list", "complex")
  times <- c("POSIXct", "difftime", odd)
  text <- list(read = read_delimited, write = write_delimited, untyped = TRUE, lacks = times)
  r_data <- list(read = read_rdata, write = write_rdata, parts = rdata_tables)
  spss <- list(
    read = read_spss,
    write = function(data, file, request) haven::write_sav(data, file),
    coded = TRUE, lacks = odd, barred = "[^[:alnum:]._$#@]|[.]$", longest = 64
  )
  list(
    CSV = text, TXT = text, DAT = text, GZ = text,
    TSV = c(text, csv_sep = "\t"),
    PSV = c(text, csv_sep = "|"),
    CSVY = list(
      read = function(file, request) {
        mend_quotes(read_with("data.table::fread", file = file, yaml = TRUE, data.table = FALSE))
      },
      write = function(data, file, request) data.table::fwrite(data, file, yaml = TRUE), lacks = c("difftime", odd)
    ),
    XLSX = list(
      read = read_sheet, parts = sheet_names, write = write_workbook,
      untyped = TRUE, lacks = c("difftime", odd)
    ),
    XLS = list(read = read_sheet, parts = sheet_names, untyped = TRUE),
    ODS = list(
      package = "readODS", parts = function(file) readODS::list_ods_sheets(file),
      read = function(file, request) read_with("readODS::read_ods", file, sheet = request$wsName),
      write = function(data, file, request) readODS::write_ods(data, file, sheet = request$wsName),
      untyped = TRUE, lacks = times
    ),
    SAV = spss,
    ZSAV = utils::modifyList(spss, list(
      write = function(data, file, request) haven::write_sav(data, file, compress = "zsav")
    )),
    DTA = list(
      read = function(file, request) read_statistics("haven::read_dta", file, request$encoding),
      # By itself, haven would take a frame's `labels` for its label.
      write = function(data, file, request) haven::write_dta(data, file, label = attr(data, "label", TRUE)),
      coded = TRUE, lacks = odd, barred = "[^[:alnum:]_]", longest = 32
    ),
    SAS7BDAT = list(
      read = function(file, request) read_statistics("haven::read_sas", file, request$encoding),
      write = function(data, file, request) suppressWarnings(haven::write_sas(data, file)),
      # SAS itself reads hardly any file that haven writes.
      one_way = TRUE, untyped = TRUE, lacks = c("factor", "logical", odd), barred = "[^A-Za-z0-9_]", longest = 32
    ),
    XPT = list(
      read = function(file, request) read_statistics("haven::read_xpt", file),
      write = function(data, file, request) {
        haven::write_xpt(data, file, name = "dataset", version = 8, label = attr(data, "label", TRUE))
      },
      untyped = TRUE, lacks = c("factor", "logical", odd), barred = "[^A-Za-z0-9_]", longest = 32, largest = 1e74
    ),
    DBF = list(
      read = function(file, request) read_with("foreign::read.dbf", file, as.is = TRUE),
      write = write_dbf,
      untyped = TRUE, lacks = c(times, "factor"), barred = "[^A-Za-z0-9_]", longest = 10, largest = 1e15
    ),
    ARFF = list(
      read = function(file, request) read_with("KivoReadArff", file),
      write = function(data, file, request) write_arff(data, file), lacks = c("difftime", odd)
    ),
    RDATA = r_data, RDA = r_data,
    RDS = list(read = read_rds, write = function(data, file, request) saveRDS(data, file)),
    JSON = list(
      read = read_json,
      write = function(data, file, request) jsonlite::write_json(data, file, na = "null", digits = NA),
      untyped = TRUE, lacks = times
    ),
    XML = list(
      read = function(file, request) read_with("KivoReadXml", file),
      write = function(data, file, request) write_xml(data, file),
      one_way = TRUE, untyped = TRUE, lacks = times, barred = "[^[:alnum:]._-]", longest = 200
    ),
    YML = list(
      read = read_yaml,
      write = function(data, file, request) yaml::write_yaml(as.list(data), file, precision = 15),
      one_way = TRUE, untyped = TRUE, lacks = c(times, "Date", "factor")
    ),
    HTML = list(
      read = function(file, request) read_with("KivoReadHtml", file, table = request$wsName), parts = html_tables,
      write = function(data, file, request) write_html(data, file), one_way = TRUE, untyped = TRUE, lacks = times
    ),
    PARQUET = list(
      package = "arrow", read = function(file, request) read_with("arrow::read_parquet", file),
      write = function(data, file, request) arrow::write_parquet(data, file)
    ),
    FEATHER = list(
      package = "arrow", read = function(file, request) read_with("arrow::read_feather", file),
      write = function(data, file, request) arrow::write_feather(data, file)
    ),
    FST = list(
      package = "fst", read = function(file, request) read_with("fst::read_fst", file),
      write = function(data, file, request) fst::write_fst(data, file)
    ),
    MAT = list(
      package = "rmatio", read = function(file, request) read_with("rmatio::read.mat", file),
      write = function(data, file, request) rmatio::write.mat(as.list(data), file),
      one_way = TRUE, untyped = TRUE, lacks = c(times, "Date", "factor")
    ),
    PZFX = list(
      package = "pzfx", parts = function(file) pzfx::pzfx_tables(file),
      read = function(file, request) read_with("pzfx::read_pzfx", file, table = request$wsName),
      write = function(data, file, request) pzfx::write_pzfx(data, file, row_names = FALSE)
    )
  )
}

find_format <- function(extension) {
  format <- file_formats()[[toupper(extension)]]
  if (is.null(format)) {
    stop("Files of the kind \"", extension, "\" are not known here. Known are ",
      paste(tolower(names(file_formats())), collapse = ", "), ".", call. = FALSE)
  }
  if (!is.null(format$package) && !requireNamespace(format$package, quietly = TRUE)) {
    stop("Files of this kind need the R package \"", format$package, "\". Install it with install.packages(\"",
      format$package, "\") and try again.", call. = FALSE)
  }
  format
}
