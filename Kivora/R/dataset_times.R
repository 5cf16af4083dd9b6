# Times in datasets: what the clock on the wall said, kept as UTC, which is also the zone that R's session runs in.

# Times that end in Z are universal; the others are times in the zone.
read_times <- function(texts, zone = "UTC") {
  if (any(grepl("Z\\s*$", texts, perl = TRUE))) zone <- "UTC"
  time <- "^\\s*\\d{4}-\\d{1,2}-\\d{1,2}([ T]\\d{1,2}:\\d\\d(:\\d\\d(\\.\\d+)?)?)?Z?\\s*$"
  texts[!grepl(time, texts, perl = TRUE)] <- NA
  # The texts stay as they are, since changing a million of them takes seconds.
  clock <- grepl(":", texts, fixed = TRUE) + grepl(":\\d\\d:", texts, perl = TRUE)
  sign <- ifelse(grepl("T", texts, fixed = TRUE), "T", " ")
  as.POSIXct(texts, format = paste0("%Y-%m-%d", sign, c("", "%H:%M", "%H:%M:%OS")[clock + 1]), tz = zone)
}

is_midnight <- function(times) {
  seconds <- unclass(times) %% 86400
  all(seconds == 0, na.rm = TRUE) && !all(is.na(times))
}

# Times as texts that read_times() takes back to the same time on the clock.
time_texts <- function(times) {
  digits <- second_digits(times)
  # format() cuts fractions off, so half a step is added.
  if (digits) times <- times + 10^-digits / 2
  clock <- if (digits) paste0("%H:%M:%OS", digits) else "%H:%M:%S"
  format(times, paste("%Y-%m-%d", clock))
}

# How many digits it takes to write parts of seconds.
second_digits <- function(times) {
  seconds <- as.numeric(times)
  Find(function(digits) all(abs(seconds - round(seconds, digits)) < 1e-6, na.rm = TRUE), c(0, 3, 6)) %||% 6
}

# What the clocks of their own zone say at these times, as universal times.
clock_times <- function(times) as.POSIXct(as.POSIXlt(times), tz = "UTC")

# That of the person's own clock.
own_zone <- function() Sys.getenv("KIVORA_ZONE", Sys.timezone())

#' @rdname KivoJoinThousands
# R's own files mostly leave out the zone of times, and mean the one where they are read.
KivoLocalTimes <- function(data) {
  change_columns(data, function(column) {
    if (is_local_time(column)) clock_times(structure(column, tzone = own_zone())) else column
  })
}

is_local_time <- function(column) inherits(column, "POSIXct") && !nzchar(attr(column, "tzone")[1] %||% "")
