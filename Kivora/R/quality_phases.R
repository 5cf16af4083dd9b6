# A control chart over several phases of a process, each with limits of its own, and what it found.

# `phases.data.list` holds the rows of each phase; without any, all samples are one. The rows of `newdata` are compared
# with the limits of the last phase and have no say in them. Gives the phases' charts.
# Other people's dialogs may pass further arguments.
plot.qcc.spc.phases <- function(type, data, data.name = "", sizes = NULL, newdata = NULL, phases.data.list = NULL,
                                phase.names = NULL, nsigmas = 3, confidence.level = NULL, std.dev = NULL,
                                digits = chart_settings$digits, spec.limits = NULL, additional.sigma.lines = NULL,
                                mark.test.number = TRUE, ...) {
  samples <- chart_samples(data, type, sizes)
  phases <- chart_phases(phases.data.list, phase.names, setdiff(seq_len(nrow(samples)), newdata))
  new <- if (length(newdata)) pick_new_samples(samples, newdata)
  charts <- Map(function(rows, last) {
    shewhart_chart(pick_samples(samples, rows), type, if (last) new, std.dev, nsigmas, confidence.level, data.name)
  }, phases, seq_along(phases) == length(phases))

  whole <- charts[[1]]
  whole$note <- tell_left_out(samples, c(phases, list(newdata)))
  whole$points <- phase_points(charts)
  if (mark.test.number) whole$points$mark <- sub(",.*", "", whole$points$tests)
  whole$lines <- chart_lines(charts)
  center <- whole$lines$CL
  for (reach in as.vector(outer(c(-1, 1), as.numeric(additional.sigma.lines)))) {
    whole$lines[[sprintf("%+g\u03c3", reach)]] <- center + reach * whole$points$error
  }
  # Specifications are about the values, not about how much they vary.
  if (!type %in% c("R", "S")) whole$lines[c("LSL", "USL")] <- spec.limits[c("lsl", "usl")]
  print(draw_control_chart(whole, digits))
  invisible(structure(list(qcc.objects = charts), class = "qcc.spc.phases"))
}

# The rows of each phase by its name. Phases without rows are left out.
chart_phases <- function(rows, names, all) {
  used <- which(lengths(rows) > 0)
  if (!length(used)) return(list(`Phase 1` = all))
  names <- trimws(names)[used]
  names <- ifelse(is.na(names) | names == "", paste("Phase", used), names)
  setNames(rows[used], make.unique(names, " "))
}

chart_lines <- function(charts) do.call(rbind, unname(lapply(charts, `[[`, "lines")))

# The points of all phases, with the numbers of the tests that each completes. New data go on from the last phase.
phase_points <- function(charts) {
  points <- do.call(rbind, unname(Map(function(chart, phase) {
    points <- chart$points
    found <- find_special_causes((points$value - chart$lines$CL) / points$error, chart_settings$tests)
    tests <- apply(found, 1, function(row) toString(colnames(found)[row %in% TRUE]))
    cbind(points, tests, panel = ifelse(points$new, "New data", phase))
  }, charts, names(charts))))
  points$panel <- factor(points$panel, unique(points$panel))
  points
}

# The first argument is called as in reports that people have saved.
print.qcc.spc.phases <- function(qcc.spc.phases.obects, print.stats = TRUE, print.test.summary = FALSE,
                                 print.test.detail = FALSE, print.qcc.object.summary = FALSE,
                                 digits = chart_settings$digits, ...) {
  charts <- qcc.spc.phases.obects$qcc.objects
  points <- phase_points(charts)
  lines <- chart_lines(charts)
  show <- function(table, title) KivoFormat(table, title, decimalDigitsRounding = enough_digits(digits, unlist(lines)))
  if (print.stats) show(limit_table(points, lines), "Control limits")
  if (print.test.summary) show(test_summary(points), "Tests for special causes")
  if (print.test.detail) show(test_details(points), "Points that the tests found")
  if (print.qcc.object.summary) show(do.call(rbind, lapply(charts, summary)), "Summary of the chart")
  invisible(qcc.spc.phases.obects)
}

# The limits depend on the size of a sample.
limit_table <- function(points, lines) {
  kind <- interaction(points$size, points$panel, drop = TRUE)
  first <- match(levels(kind), kind)
  data.frame(
    Phase = points$panel[first], `Sample size` = points$size[first], Samples = as.vector(table(kind)),
    `Center line` = lines$CL[first], LCL = lines$LCL[first], UCL = lines$UCL[first],
    `Beyond limits` = as.vector(tapply(points$outside, kind, sum)), check.names = FALSE
  )
}

test_summary <- function(points) {
  tests <- chart_settings$tests
  if (!length(tests)) return("No test for special causes was chosen.")
  completed <- strsplit(points$tests, ", ")
  counts <- vapply(names(tests), function(test) sum(vapply(completed, function(own) test %in% own, NA)), 0)
  named_row(Test = names(tests), Pattern = test_names(tests), `Points found` = counts, row.names = NULL)
}

test_details <- function(points) {
  found <- points[nzchar(points$tests), ]
  if (!nrow(found)) return("The tests for special causes found nothing.")
  data.frame(Phase = found$panel, Sample = found$label, Value = found$value, Tests = found$tests)
}
