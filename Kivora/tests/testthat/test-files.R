# Columns that like to be spoilt on their way through a file.
awkward <- data.frame(
  `body mass` = c(123.4567891, NA, 100000, 0.1), count = c(1L, NA, 3L, 100000L),
  large = c(5500000000000004, NA, 2^53 - 1, 1), fine = c(0.1234567890123456, NA, 1 / 3, 106.417973840184),
  id = c("007", "010", "9007199254740993", "08"), version = c("1E5", "10E4", "1.10", "1.1"),
  phone = c("+4922112345", NA, "+4930123456", "+492219"), answer = c("2024-04-12", "k. A.", NA, "2024-01-02"),
  note = c("say \"hi\", 'there'; a\\b", NA, "two\nlines & <\u00e9\U0001F600>", "NA"),
  region = factor(c("NA", "\"EU\"", NA, "NA")), gap = factor(c("", NA, "x", "x")),
  size = factor(c("lo", NA, "hi", "hi"), c("lo", "mid", "hi")),
  passed = c(TRUE, NA, FALSE, TRUE), day = as.Date(c("2020-07-05", NA, "1850-12-31", "2020-07-05")),
  moment = as.POSIXct(c("2020-07-05 10:20:30.123456", NA, "1999-12-31 00:00:00", "2020-07-05 10:20:30"), tz = "UTC"),
  clock = hms::as_hms(c(37800, NA, 0, 86399)), check.names = FALSE
)

# What comes back otherwise, by format.
spoilt <- list(
  CSV = c("version", "size", "clock"), CSVY = c("size", "clock"), XLSX = c("gap", "size", "moment"),
  SAV = c("gap", "moment"), DTA = c("gap", "clock"), SAS7BDAT = c("gap", "size"), DBF = c("gap", "size", "clock"),
  ARFF = "clock", JSON = c("size", "clock"), XML = c("version", "gap", "size", "clock"),
  YML = c("size", "clock")
)
alias <- c(
  TXT = "CSV", DAT = "CSV", GZ = "CSV", TSV = "CSV", PSV = "CSV", ZSAV = "SAV", XPT = "SAS7BDAT", HTML = "XML"
)

formats_here <- Filter(function(type) {
  format <- file_formats()[[type]]
  !is.null(format$write) && (is.null(format$package) || requireNamespace(format$package, quietly = TRUE))
}, names(file_formats()))

alike <- function(after, before) {
  # Some formats know no whole numbers.
  kind <- function(values) sub("integer", "numeric", class(values))
  identical(kind(after), kind(before)) && identical(as_texts(after), as_texts(before)) &&
    identical(levels(after), levels(before))
}

for (type in formats_here) {
  test_that(paste("an awkward dataset survives the way through", type), {
    withr::local_timezone("America/New_York")
    file <- withr::local_tempfile(fileext = paste0(".", tolower(type)))
    local_dataset("before", NULL)
    suppressMessages(settle_dataset("before", awkward))
    KivosaveAsDataset(file, type, dataSetNameOrIndex = "before", processit = TRUE)
    opened <- open_as("after", file)

    before <- current("before")
    after <- current("after")
    expect_setequal(gsub(".", "_", names(after), fixed = TRUE), gsub(".", "_", names(before), fixed = TRUE))
    row <- if (type %in% names(alias)) alias[[type]] else type
    expect_equal(names(before)[!mapply(alike, after, before)], as.character(spoilt[[row]]))

    KivoEditDatagrid("count", "5", rowindex = 0, dataSetNameOrIndex = "after")
    save <- if (isTRUE(opened$rccolprop$needsSaveAs)) KivosaveAsDataset else KivosaveDataset
    save(file, type, dataSetNameOrIndex = "after")
    open_as("again", file)
    after$count[1] <- 5
    expect_equal(names(after)[!mapply(alike, current("again"), after)], character())

    put_dataset("before", before[0, ])
    if (isTRUE(file_formats()[[type]]$needs_rows)) {
      return(expect_error(KivosaveAsDataset(file, type, dataSetNameOrIndex = "before"), "without values"))
    }
    KivosaveAsDataset(file, type, dataSetNameOrIndex = "before")
    open_as("again", file)
    expect_equal(dim(current("again")), dim(before[0, ]))
  })
}

test_that("code run again after its file has gone takes the name for a name", {
  withr::local_dir(withr::local_tempdir())
  file <- file.path(getwd(), "a file;touch made;.csv")
  # Some systems have no such names.
  skip_if_not(file.create(file, showWarnings = FALSE))
  writeLines(c("x,y", "1,2"), file)
  code <- open_as("named", file)$syntax$message
  unlink(file)
  expect_error(eval(parse(text = code)), "does not exist")
  expect_false(file.exists("made"))
})

test_that("a text file saved again changes in the changed places only", {
  edit <- function(column, text, row = 1) {
    function(name) KivoEditDatagrid(column, text, rowindex = row - 1, dataSetNameOrIndex = name)
  }
  add <- function(name) put_dataset(name, cbind(current(name), z = c(1 / 3, NA)))
  plain <- "a,b\n1.10,2\n1E5,3\n"
  # Kind, text, change, and text afterwards; the quotes are double ones in the file.
  cases <- list(
    list("csv", plain, edit("b", "7"), "a,b\n1.10,7\n1E5,3\n"),
    list("csv", plain, add, "a,b,z\n1.10,2,0.3333333333333333\n1E5,3,\n"),
    list("csv", plain, function(name) KivoRemoveDatagridRow(0, name), "a,b\n1E5,3\n"),
    list("csv", plain, function(name) KivoAddNewDatagridRowAR(c("5", ""), 1, name), "a,b\n1.10,2\n5,\n1E5,3\n"),
    list("csv", plain, function(name) KivosetColProp("b", "Name", "b c", name), "a,b c\n1.10,2\n1E5,3\n"),
    list("csv", "\ufeffa,b\n\u00fc,2\n", function(name) KivosetColProp("a", "Name", "c", name), "\ufeffc,b\n\u00fc,2\n"),
    # Everything anew, in the file's own way, also a number that fread() takes for another.
    list("csv", "a,b\n1,13805.891165\n", function(name) KivoRemoveVarRow("a", name), "b\n13805.891165\n"),
    list("csv", "sep=;\r\na;;b\r\n1;2;x\r\n", function(name) KivoRemoveVarRow("a", name), "sep=;\r\n'';b\r\n2;x\r\n"),
    list("csv", "'a','b\nc'\n'x\n',''\n'y','1'", edit("a", "z", 2), "'a','b\nc'\n'x\n',''\n'z','1'"),
    list("csv", "a,b\n+4922112345,'NA'\n,EU\n", edit("b", "x, y", 2), "a,b\n+4922112345,'NA'\n,'x, y'\n"),
    list("txt", "a\tb\n1.0\t2\n", edit("b", "7"), "a\tb\n1.0\t7\n"),
    list("txt", "first name\tb\n1\t2\n3\t4\t5\n", edit("b", "7"), "first name\tb\n1\t7\n3\t4\t5\n"),
    list("arff", "% By us\n@relation r\n@attribute 'a' numeric\n@attribute 'b' string\n@data\n1,'x'\n", edit("a", "7"),
      "% By us\n@relation r\n@attribute 'a' numeric\n@attribute 'b' string\n@data\n7,'x'\n"),
    list("txt", "a\tb\n1.0\t2' x\n", edit("a", "7"), "a\tb\n7\t2' x\n"),
    list("csv.gz", "a|b\n1.0|2\n", edit("b", "7"), "a|b\n1.0|7\n"),
    list("csv", "a,b\n1,' x'\n2,y\n", function(name) KivoRemoveVarRow("a", name), "'b'\n' x'\n'y'\n"),
    # Between blanks, nothing would not be seen.
    list("txt", "  a  b\n1.0  2\n  3  4\n", edit("b", NULL), "  a  b\n1.0  NA\n  3  4\n"),
    list("csv", "a,b\nNA,1\n2,3\n", edit("b", NULL), "a,b\nNA,NA\n2,3\n"),
    # R names no column above the names of the rows.
    list("txt", "'n' 'b'\n'1' 5 x\n'2' 6 y\n", edit("n", "7"), "'n' 'b'\n'1' 7 x\n'2' 6 y\n")
  )
  for (case in cases) {
    file <- withr::local_tempfile(fileext = paste0(".", case[[1]]))
    connection <- if (case[[1]] == "csv.gz") gzfile(file, "wb") else file(file, "wb")
    writeBin(charToRaw(chartr("'", "\"", case[[2]])), connection)
    close(connection)
    options <- if (case[[1]] == "csv") list(csvHeader = "TRUE", csv_sep = ",", delim = ".")
    do.call(open_as, c("text", file, options, frame = environment()))
    case[[3]]("text")
    KivosaveDataset(file, sub(".*\\.", "", toupper(case[[1]])), dataSetNameOrIndex = "text")
    connection <- gzfile(file, "rb")
    expect_equal(chartr("\"", "'", readChar(connection, 1000)), case[[4]])
    close(connection)
  }

  file <- withr::local_tempfile(fileext = ".csv")
  text <- "Größe in cm;1st;a.b\n1,5;007;x\n2,25;008;x\n;009;y\n"
  writeLines(iconv(text, "UTF-8", "windows-1252"), file, sep = "", useBytes = TRUE)
  messages <- open_as("sizes", file, csvHeader = "TRUE", csv_sep = ";", delim = ",")
  expect_equal(current("sizes")$Größe.in.cm, c(1.5, 2.25, NA))
  said <- vapply(messages[names(messages) == "openesuccesssink"], `[[`, "", "message")
  expect_match(said[1], "3 rows and 3 variables")
  expect_match(said[2], "\"1st\" is now X1st", fixed = TRUE)

  KivoRemoveVarRow("X1st", "sizes")
  # The file's own encoding lacks the first of these letters.
  for (letter in c("Ł", "ö")) {
    put_dataset("sizes", transform(current("sizes"), a.b = c("x", letter, "y")))
    KivosaveDataset(file, "CSV", dataSetNameOrIndex = "sizes")
    saved <- readChar(file, 1000, useBytes = TRUE)
    expect_equal(validUTF8(saved), letter == "Ł")
    if (!validUTF8(saved)) saved <- iconv(saved, "windows-1252", "UTF-8")
    expect_equal(saved, paste0("Größe in cm;a.b\n1,5;x\n2,25;", letter, "\n;y\n"))
  }
})

test_that("a file of a statistics package saved again keeps all that it says of its variables", {
  labelled <- haven::labelled
  survey <- list2DF(list(
    id = c(1, 2, 3), sex = labelled(c(2, 0, 2), c(female = 0, male = 2)),
    agrees = labelled(c(1, 2, 1), c(no = 1, yes = 2), "Agrees"),
    age = labelled(c(31, 99, 45), c(refused = 99)), `_merge` = c(3, 3, 1), note = c("", strrep("b", 180), "a"),
    day = structure(
      as.Date("2024-01-02") + 0:2, format.spss = "EDATE10", format.stata = "%tdDD/NN/CCYY", format.sas = "DDMMYY10"
    )
  ))
  spss <- survey[names(survey) != "_merge"]
  refused <- c(no = 1, yes = 2, refused = 9)
  spss$answer <- haven::labelled_spss(c(1, 9, 98), c(refused, skipped = 98), na_values = 9, na_range = c(90, 99))
  spss$city <- labelled(c("b", "s", "b"), c(Bonn = "b", Siegen = "s"))
  spss$note <- structure(spss$note, format.spss = "A300")
  measures <- rep_len(c("nominal", "ordinal", "scale"), length(spss))
  spss[] <- Map(function(column, measure) structure(column, measure = measure), spss, measures)
  attr(spss$age, "weight") <- TRUE
  attr(spss, "label") <- "Survey"
  survey$month <- structure(c(720, NA, 721), format.stata = "%tm")
  survey$reason <- labelled(c(2, 1, haven::tagged_na("a")), c(one = 1, refused = haven::tagged_na("a")))
  survey$answer <- labelled(c(1, haven::tagged_na("a", "b")), c(no = 1, refused = haven::tagged_na("a")))
  transport <- cbind(haven::zap_labels(survey[1:7]), team = structure(c("x", "x", "x"), label = "Team"))
  cases <- list(
    sav = list(function(file) write_spss(spss, file), function(file) haven::read_sav(file, user_na = TRUE)),
    dta = list(function(file) haven::write_dta(survey, file, 12, "Survey"), haven::read_dta),
    xpt = list(function(file) haven::write_xpt(transport, file, 5, "survey"), haven::read_xpt)
  )
  for (type in names(cases)) {
    file <- withr::local_tempfile(fileext = paste0(".", type))
    cases[[type]][[1]](file)
    before <- cases[[type]][[2]](file)
    # This tells the version of the format.
    start <- readBin(file, "raw", if (type == "xpt") 80 else 4)
    open_as("survey", file)
    opened <- current("survey")
    # It may be moved meanwhile.
    if (type == "dta") unlink(file)
    if (type == "sav") {
      expect_equal(unname(vapply(opened, attr, "", "measure")), measures)
      expect_true(attr(opened$age, "weight"))
    }
    KivoEditDatagrid("id", "9", rowindex = 0, dataSetNameOrIndex = "survey")
    KivoRemoveDatagridRow(1, "survey")
    KivoRemoveVarRow("agrees", "survey")
    last <- utils::tail(names(opened), 1)
    KivosetColProp(last, "Name", "agrees", "survey")
    KivosaveDataset(file, toupper(type), dataSetNameOrIndex = "survey")
    change <- function(data) {
      data$id[1] <- 9
      data$agrees <- NULL
      names(data)[length(data)] <- "agrees"
      vctrs::vec_slice(data, -2)
    }
    expect_equal(cases[[type]][[2]](file), change(before))
    expect_equal(readBin(file, "raw", length(start)), start)
    open_as("survey", file)
    expect_equal(current("survey"), change(opened), ignore_attr = "row.names")
  }
})

test_that("the codes of a statistics file come back on save", {
  file <- withr::local_tempfile(fileext = ".sav")
  haven::write_sav(data.frame(
    sex = haven::labelled(c(2, 0, 2), c(female = 0, male = 2), "Sex"),
    age = haven::labelled(c(31, 99, 45), c(refused = 99)), score = haven::labelled(c(0, 1, 7), c("FALSE" = 0, "TRUE" = 1))
  ), file)
  open_as("survey", file)
  expect_equal(cell_texts(current("survey")$sex), c("male", "female", "male"))
  expect_equal(as.vector(current("survey")$age), c(31, 99, 45))
  expect_equal(as.vector(current("survey")$score), c(0, 1, 7))

  KivoAddLevels("sex", "other", "survey")
  KivoEditDatagrid("sex", "other", rowindex = 0, dataSetNameOrIndex = "survey")
  expect_equal(attr(current("survey")$sex, "format.spss"), "F8.2")
  KivosaveDataset(file, "SAV", dataSetNameOrIndex = "survey")
  saved <- haven::read_sav(file)
  expect_equal(unclass(saved$sex)[1:3], c(3, 0, 2), ignore_attr = TRUE)
  expect_equal(attr(saved$sex, "label"), "Sex")
  expect_equal(attr(saved$age, "labels"), c(refused = 99))

  # What a person may add and type in the grid is written, too.
  local_dataset("typed", data.frame(No. = 1:2, empty = factor(c(NA, NA))))
  KivosaveAsDataset(file, "SAV", dataSetNameOrIndex = "typed")
  expect_equal(as.data.frame(haven::read_sav(file)), data.frame(No_ = 1:2, empty = NA_real_), ignore_attr = TRUE)
  table <- withr::local_tempfile(fileext = ".dbf")
  put_dataset("typed", data.frame(text = NA_character_, n = 1))
  KivosaveAsDataset(table, "DBF", dataSetNameOrIndex = "typed")
  expect_equal(foreign::read.dbf(table)$n, 1)
})

test_that("what files of another kind can't hold is known before", {
  file <- withr::local_tempfile(fileext = ".sav")
  answers <- haven::labelled_spss(c(0, 9), c(no = 0, refused = 9), na_values = 9, label = "Answer")
  haven::write_sav(data.frame(answer_to_1 = answers), file)
  open_as("answers", file)
  lost <- c(ZSAV = 0, DTA = 1, RDATA = 2, CSV = 3, DBF = 4)
  count_lost <- function(name) vapply(names(lost), function(type) length(KivoLostInFile(name, type)), 0)
  expect_equal(count_lost("answers"), lost)

  lost <- c(RDS = 0, XLSX = 1, CSV = 2)
  local_dataset("parts", data.frame(size = factor(c("lo", "hi"), c("lo", "hi")), code = c("1.10", "1E5")))
  expect_equal(count_lost("parts"), lost)
})

test_that("what a statistics file says and can't be written again asks for a new file", {
  # Variables that answer one question together.
  file <- withr::local_tempfile(fileext = ".sav")
  haven::write_sav(data.frame(red = 1, blue = 0), file)
  bytes <- readBin(file, "raw", 1e5)
  end <- grepRaw(writeBin(c(999L, 0L), raw()), bytes, fixed = TRUE)
  answers <- charToRaw("$colours=C 0  8 red blue\n")
  record <- c(writeBin(c(7L, 7L, 1L, length(answers)), raw()), answers)
  writeBin(append(bytes, record, end - 1), file)
  expect_true(open_as("colours", file)$rccolprop$needsSaveAs)

  # A reason for a missing value.
  file <- withr::local_tempfile(fileext = ".xpt")
  haven::write_xpt(data.frame(age = c(1, NA)), file, 5, "ages")
  bytes <- readBin(file, "raw", 1e5)
  missing <- grepRaw(as.raw(c(0x2e, 0, 0, 0, 0, 0, 0, 0)), bytes, fixed = TRUE)
  writeBin(replace(bytes, missing, charToRaw("A")), file)
  expect_true(open_as("ages", file)$rccolprop$needsSaveAs)
})

test_that("long texts and headers that repeat survive in files of another kind", {
  answers <- paste0(strrep("very ", 40), c("good", "bad"))
  answer <- factor(answers[c(1, 2, 1)])
  local_dataset("survey", data.frame(answer, a = 1:3, a.1 = 4:6, X2023 = 7:9, X2024 = 10:12))
  set_note("survey", "headers", list(a.1 = "a", X2023 = "2023", X2024 = "2024"))
  for (type in c("SAV", "JSON", "TSV")) {
    file <- withr::local_tempfile(fileext = paste0(".", tolower(type)))
    KivosaveAsDataset(file, type, dataSetNameOrIndex = "survey")
    open_as("saved", file)
    expect_equal(as.character(current("saved")$answer), answers[c(1, 2, 1)])
    expect_equal(unname(as.matrix(current("saved")[-1])), matrix(as.numeric(1:12), 3))
  }
})

test_that("codes that another package can't have become those that it can", {
  file <- withr::local_tempfile(fileext = ".sav")
  haven::write_sav(data.frame(city = haven::labelled(c("b", "s"), c(Bonn = "b", Siegen = "s"))), file)
  open_as("cities", file)
  stata <- withr::local_tempfile(fileext = ".dta")
  KivosaveAsDataset(stata, "DTA", dataSetNameOrIndex = "cities")
  expect_equal(as.character(haven::as_factor(haven::read_dta(stata)$city)), c("Bonn", "Siegen"))

  # Stata's reasons for missing values are no groups, and no other package has them.
  reasons <- haven::tagged_na("a", "b")
  answers <- haven::labelled(c(1, 2, NA, reasons), c(yes = 1, no = 2, refused = reasons[1], skipped = reasons[2]))
  haven::write_dta(data.frame(answer = answers, income = c(1, 2, 3, reasons)), stata)
  open_as("answers", stata)
  expect_equal(cell_texts(current("answers")$answer), c("yes", "no", NA, NA, NA))
  for (type in c("SAV", "XPT")) {
    KivosaveAsDataset(file, type, dataSetNameOrIndex = "answers")
    data <- if (type == "SAV") haven::read_sav(file) else haven::read_xpt(file)
    expect_equal(as.vector(data$income), c(1, 2, 3, NA, NA))
  }
})

test_that("tables in web pages, XML and lines of JSON are read as they are meant", {
  teams <- data.frame(team = c("Reds", "Reds", "Blues"), goals = c(3L, 4L, 1L))
  cases <- list(
    html = "<table><tr><th>team<th>goals<tr><td rowspan=2>Reds<td>3<tr><td>4<tr><td>Blues<td>1</table>",
    html = "<table><tr><td>team<td>goals<tr><td>Reds<td>3<tr><td>Reds<td>4<tr><td>Blues<td>1</table>",
    xml = "<a><b team='Reds' goals='3'/><b team='Reds'><goals>4</goals></b><b team='Blues' goals='1'/></a>",
    json = "{\"team\":\"Reds\",\"goals\":3}\n{\"team\":\"Reds\",\"goals\":4}\n{\"team\":\"Blues\",\"goals\":1}"
  )
  for (i in seq_along(cases)) {
    file <- withr::local_tempfile(fileext = paste0(".", names(cases)[i]), lines = cases[[i]])
    open_as("teams", file)
    expect_equal(transform(current("teams"), team = as.character(team)), teams)
  }
  writeLines("[[1,2],[3,4]]", file)
  open_as("teams", file)
  expect_equal(current("teams"), data.frame(V1 = c(1, 3), V2 = c(2, 4)))
  # JSON keeps its lines, and tells numbers from texts also where they stand together.
  lines <- c("{\"id\":9007199254740993,\"n\":\"5\"}", "{\"id\":\"k. A.\",\"n\":\"\"}")
  writeLines(lines, file)
  open_as("teams", file)
  KivosaveDataset(file, "JSON", dataSetNameOrIndex = "teams")
  expect_equal(readLines(file), lines)
  # Large numbers are not taken for identifiers, which would cut the others short.
  put_dataset("teams", data.frame(n = c(11000000000000008, 2 / 3)))
  KivosaveAsDataset(file, "JSON", dataSetNameOrIndex = "teams")
  open_as("teams", file)
  expect_identical(current("teams")$n, c(11000000000000008, 2 / 3))
})

test_that("Visual FoxPro's own fields are read", {
  bytes <- function(value, size) writeBin(value, raw(), size = size, endian = "little")
  field <- function(name, type, width, null = 0) {
    c(c(charToRaw(name), raw(11))[1:11], charToRaw(type), raw(4), as.raw(c(width, 0, null)), raw(13))
  }
  fields <- c(
    field("COUNT", "I", 4, 2), field("SHARE", "B", 8), field("AT", "T", 8), field("PRICE", "Y", 8, 2),
    field("_NULL", "0", 1)
  )
  record <- c(charToRaw(" "), bytes(-7L, 4), bytes(0.1, 8), bytes(c(2440589L, 3600000L), 4), raw(8), as.raw(2))
  head <- c(as.raw(c(0x30, 24, 1, 1)), bytes(1L, 4), bytes(c(33L + 160L + 263L, 30L), 2), raw(20))
  file <- withr::local_tempfile(fileext = ".dbf")
  writeBin(c(head, fields, as.raw(13), raw(263), record, as.raw(26)), file)
  expect_true(open_as("fox", file)$rccolprop$needsSaveAs)
  at <- as.POSIXct("1970-01-02 01:00", tz = "UTC")
  expect_equal(current("fox"), data.frame(COUNT = -7L, SHARE = 0.1, AT = at, PRICE = NA_real_))
})

test_that("no line of a text file is lost", {
  cases <- list(
    "longer line" = c("a,b\n1,2\n3,4,5\n6,7", 3), "blank line" = c("a,b\n1,2\n\n5,6", 2),
    "longer headers" = c("a,b,c,d\n1,2\n3,4", 2), "short last line" = c("a,b,c\n1,2,3\n4,5,6\ntotal", 3),
    "one column" = c("a\n1\n2", 2), "commas in one column" = c("a\n\"x, y\"\n\"x, z\"\n\"z\"\nz", 4),
    "stray quotes" = c(paste0("a,b\n", strrep("1,2\n", 150), "3,\"4, 5\" x,6\n7,5\" y"), 152),
    "stray quotes below longer headers" = c("a,b,c,d\n1,x,2\n3,\"y, \"z,4", 2),
    "names of rows" = c("\"a1\"\n\"1\" 1\n\"2\" 3", 2), "blanks" = c("a b c\n1 2\n3 4 5", 2),
    "western Windows" = c("\xe4,b\n1,\xe4\n2,\xe4,3\n", 2)
  )
  options <- list(csv = list(csvHeader = "TRUE", csv_sep = ",", delim = "."), txt = list())
  for (case in names(cases)) for (type in names(options)) {
    file <- withr::local_tempfile(fileext = paste0(".", type), lines = cases[[case]][1])
    do.call(open_as, c("lines", file, options[[type]], frame = environment()))
    expect_equal(nrow(current("lines")), as.numeric(cases[[case]][2]), label = case)
  }
  file <- withr::local_tempfile(lines = "1,2\n3,4,5", fileext = ".csv")
  open_as("lines", file, csvHeader = "FALSE", csv_sep = ",", delim = ".")
  expect_equal(current("lines")$V1, c(1, 3))
  KivosetColProp("V1", "Name", "id", "lines")
  expect_error(KivosaveDataset(file, "CSV", dataSetNameOrIndex = "lines"), "no headers.*Save As")
  file <- withr::local_tempfile(fileext = ".csv", lines = "Sales 2024\n\nmonth,sum\n1,2\n2,3")
  expect_true(open_as("lines", file, csvHeader = "TRUE", csv_sep = ",", delim = ".")$rccolprop$needsSaveAs)
})

test_that("the shown code makes the same dataset", {
  file <- withr::local_tempfile(fileext = ".csv", lines = "body mass,name\n1,\"\"\"A\"\"\"\n2,B")
  messages <- open_as("shown", file, csvHeader = "TRUE", csv_sep = ",", delim = ".")
  opened <- current("shown")
  KivocloseDataset("shown")
  suppressMessages(eval(parse(text = messages$syntax$message), globalenv()))
  expect_equal(current("shown"), opened)
})

test_that("a file of several tables asks which one", {
  workbook <- withr::local_tempfile(fileext = ".xlsx")
  openxlsx::write.xlsx(list(`Q1 "new"` = head(cars), Costs = head(iris)), workbook)
  expect_equal(as.vector(open_as("book", workbook)$worksheets$message), c("Q1 \"new\"", "Costs"))
  messages <- open_as("book", workbook, wsName = "Q1 \"new\"")
  expect_equal(current("book"), head(cars))
  expect_true(messages$rccolprop$needsSaveAs)

  transport <- withr::local_tempfile(fileext = ".xpt")
  tables <- list(FIRST = data.frame(a = 1:3), SECOND = data.frame(b = c("x", "y")))
  parts <- Map(function(table, name) {
    haven::write_xpt(table, transport, 5, name)
    readBin(transport, "raw", 1e4)
  }, tables, names(tables))
  writeBin(c(parts$FIRST, parts$SECOND[-(1:240)]), transport)
  expect_equal(as.vector(open_as("book", transport)$worksheets$message), names(tables))
  for (name in names(tables)) {
    open_as("book", transport, wsName = name)
    expect_equal(current("book"), tables[[name]])
  }

  local_dataset("keep", "mine")
  objects <- withr::local_tempfile(fileext = ".RData")
  keep <- "theirs"
  frame <- cars
  save(keep, frame, file = objects)
  expect_true(open_as("frames", objects)$rccolprop$needsSaveAs)
  expect_equal(list(current("frames"), current("keep")), list(cars, "mine"))
})

test_that("a file that can't be read is reported, and leaves nothing behind", {
  file <- withr::local_tempfile(fileext = ".sav", lines = "no such thing")
  messages <- open_as("broken", file, encoding = "latin1")
  expect_named(messages, c("syntax", "openerrorsink"))
  expect_equal(messages$openerrorsink$filetype, "SAV")
  expect_match(messages$openerrorsink$error, "Error opening file:\n[1] haven::read_sav(", fixed = TRUE)
  expect_false(exists("broken", globalenv()))

  model <- withr::local_tempfile(fileext = ".rds")
  saveRDS(lm(dist ~ speed, cars), model)
  open_as("model", model)
  expect_false(exists("model", globalenv()))
})

test_that("numbers that a format would garble are not written", {
  local_dataset("large", data.frame(id = c(1, 1.5e20)))
  for (type in c("DBF", "XPT")) {
    file <- withr::local_tempfile(fileext = tolower(type))
    if (type == "XPT") put_dataset("large", 1e70 * current("large"))
    expect_error(KivosaveAsDataset(file, type, dataSetNameOrIndex = "large"), "numbers as large as those of \"id\"")
  }
})

test_that("a dataset saved elsewhere in between is saved to its own file all the same", {
  for (type in c("csv", "xlsx")) {
    files <- replicate(2, withr::local_tempfile(fileext = paste0(".", type)))
    local_dataset("first", data.frame(a = c(1, 2), b = c(3, 4)))
    KivosaveAsDataset(files[1], type, dataSetNameOrIndex = "first")
    open_as("kept", files[1])
    KivoEditDatagrid("a", "5", rowindex = 0, dataSetNameOrIndex = "kept")
    KivosaveAsDataset(files[2], type, dataSetNameOrIndex = "kept")
    KivosaveDataset(files[1], type, dataSetNameOrIndex = "kept")
    open_as("kept", files[1])
    expect_equal(current("kept")$a, c(5, 2))
  }
})

test_that("a failed save keeps the old file", {
  folder <- withr::local_tempdir()
  file <- file.path(folder, "data.csv")
  writeLines("old", file)
  expect_error(replace_file(file, "CSV", function(new) {
    writeLines("half", new)
    stop("disk full")
  }), "disk full")
  expect_equal(readLines(file), "old")
  expect_equal(list.files(folder, all.files = TRUE, no.. = TRUE), "data.csv")
  gone <- file.path(folder, "gone", "data.csv")
  expect_error(replace_file(gone, "CSV", function(new) writeLines("x", new)), "is gone")

  # What another program has written meanwhile stays.
  writeLines("a\n1", file)
  open_as("data", file)
  Sys.setFileTime(file, round(file.mtime(file)))
  KivosaveDataset(file, "CSV", dataSetNameOrIndex = "data")
  writeLines("a\n1\n2", file)
  expect_error(KivosaveDataset(file, "CSV", dataSetNameOrIndex = "data"), "has changed since")
  expect_equal(readLines(file), c("a", "1", "2"))
})

test_that("a dataset is unsaved while it holds what no file has", {
  file <- withr::local_tempfile(fileext = ".csv")
  writeLines("a,b\n1,x\n2,y", file)
  open_as("sales", file)
  local_dataset("typed", data.frame(a = 1))
  local_dataset("blank", data.frame())
  unsaved <- function() KivoUnsavedDatasets(c("sales", "typed", "blank", "gone"))
  expect_equal(unsaved(), "typed")
  KivoEditDatagrid(colname = "a", colceldata = "5", dataSetNameOrIndex = "sales", rowindex = 1)
  expect_equal(unsaved(), c("sales", "typed"))
  KivosaveDataset(file, "CSV", dataSetNameOrIndex = "sales")
  KivoLoadRefresh("sales")
  expect_equal(unsaved(), "typed")
})

test_that("R's own files keep the kind of frame, and ask for a new file where a column would change", {
  file <- withr::local_tempfile(fileext = ".rds")
  plain <- data.table::data.table(`a b` = 1:2, day = as.Date("2024-01-02"))
  for (data in list(plain, cbind(plain, code = haven::labelled(1:2, c(no = 1L, yes = 2L))))) {
    saveRDS(data, file)
    needs_new <- isTRUE(open_as("frame", file)$rccolprop$needsSaveAs)
    expect_equal(needs_new, "code" %in% names(data))
  }
  saveRDS(plain, file)
  open_as("frame", file)
  KivosaveDataset(file, "RDS", dataSetNameOrIndex = "frame")
  expect_equal(readRDS(file), plain)

  # Rows that were left out leave gaps in the numbers of the others.
  fast <- cars[cars$speed > 20, ]
  saveRDS(fast, file)
  open_as("frame", file)
  for (row in 1:2) {
    KivoRemoveDatagridRow(row, "frame")
    KivosaveDataset(file, "RDS", dataSetNameOrIndex = "frame")
  }
  expect_equal(readRDS(file), fast[-c(2, 4), ])
})

test_that("opening R's own files runs none of the code in them", {
  ran <- withr::local_tempfile()
  objects <- new.env()
  eval(bquote(delayedAssign("code", file.create(.(ran)), globalenv(), objects)))
  stored <- withr::local_tempfile(fileext = ".RData")
  save(code, envir = objects, eval.promises = FALSE, file = stored, ascii = TRUE)
  lines <- readLines(stored)
  promise <- lines[13:(length(lines) - 1)]
  objects$frame <- cars
  save(code, frame, envir = objects, eval.promises = FALSE, file = stored)
  open_as("stored", stored)
  expect_equal(current("stored"), cars)

  # The same code in place of the one value, and of a column.
  frame <- strsplit(rawToChar(serialize(data.frame(a = 1), NULL, ascii = TRUE)), "\n")[[1]]
  column <- which(frame == "14")[1]
  for (text in list(c(lines[2:7], promise), append(frame[-(column + 0:2)], promise, column - 1))) {
    file <- withr::local_tempfile(fileext = ".rds", lines = text)
    expect_match(open_as("stored", file)$openerrorsink$error, "code|promise")
  }
  # The table of some objects comes from a function that they hold themselves.
  means <- emmeans::emmeans(lm(breaks ~ tension, warpbreaks), "tension")
  means@dffun <- eval(bquote(function(...) file.create(.(ran))), baseenv())
  saveRDS(means, file)
  expect_match(open_as("stored", file)$openerrorsink$error, "no table")
  expect_false(file.exists(ran))
})
