# R guesses how events are coded: a 1 is one, unless some rows hold 2. Tells what it takes for an event wherever that may
# not be meant.
KivoCheckEvents <- function(event) {
  codes <- unique(event[!is.na(event)])
  if (2 %in% codes && all(codes %in% 1:2)) {
    message("2 counts as the event, and 1 as a censored row.")
  } else if (identical(as.numeric(codes), 1)) {
    message(
      "The variable of events holds nothing but 1, so every row counts as an event. ",
      "If 1 stands for censored rows in your data, code them as 0, and events as 1."
    )
  }
}

# Do survival curves differ? The tests compare the events of each group with those that it would have if all groups were
# alike. They differ in how much early and late events count.
KivoCompareCurves <- function(formula, data) {
  frame <- stats::model.frame(formula, data)
  watched <- frame[[1]][, "time"]
  event <- frame[[1]][, "status"] == 1
  group <- factor(frame[[2]])
  if (nlevels(group) < 2) stop("There is a single group, so there is nothing to compare.", call. = FALSE)
  times <- sort(unique(watched[event]))
  events <- unclass(table(factor(match(watched, times), seq_along(times))[event], group[event]))
  at_risk <- vapply(split(watched, group), function(ends) {
    length(ends) - findInterval(times, sort(ends), left.open = TRUE)
  }, numeric(length(times)))
  dim(at_risk) <- c(length(times), nlevels(group))
  all_events <- rowSums(events)
  all_at_risk <- rowSums(at_risk)

  before <- c(1, utils::head(cumprod(1 - all_events / all_at_risk), -1))
  peto <- cumprod(1 - all_events / (all_at_risk + 1))
  weights <- list(
    `Log-rank` = 1, `Gehan-Breslow` = all_at_risk, `Tarone-Ware` = sqrt(all_at_risk), `Peto-Peto` = peto,
    `modified Peto-Peto` = peto * all_at_risk / (all_at_risk + 1),
    `Fleming-Harrington (p=1, q=1)` = before * (1 - before)
  )
  share <- at_risk / all_at_risk
  expected <- share * all_events
  # The last group follows from the others.
  compared <- utils::head(which(colSums(expected) > 0), -1)
  variance <- all_events * (all_at_risk - all_events) / pmax(1, all_at_risk - 1)
  p_values <- vapply(weights, function(weight) {
    more <- colSums(weight * (events - expected))
    covariance <- diag(colSums(weight^2 * variance * share)) - crossprod(share, weight^2 * variance * share)
    # Of few events, some weights leave nothing to compare.
    distance <- tryCatch(more[compared] %*% solve(covariance[compared, compared], more[compared]),
                         error = function(error) NA)
    stats::pchisq(c(distance), length(compared), lower.tail = FALSE)
  }, 0)
  data.frame(method = names(weights), p.value = unname(p_values))
}
