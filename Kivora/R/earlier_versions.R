#' Functions of earlier versions
#'
#' Documents that people have saved call these. Dialogs no longer write them: see [KivoBins()] and [KivoWilcoxTest()].
#' @param values the values of the variable
#' @param bins how many bins a histogram was to have
#' @examples
#' KivoBinWidth(mtcars$mpg, 9)
#' answers <- rep(1:5, 20)
#' KivoZeroLocation(wilcox.test(answers, mu = 3, conf.int = TRUE), answers)
KivoBinWidth <- function(values, bins) {
  if (length(unique(values[is.finite(values)])) > 1) diff(as.numeric(KivoBins(values, bins)))[1]
}

#' @rdname KivoBinWidth
#' @param test what [wilcox.test()] gives, whose search for a location of 0 comes near without getting there
KivoZeroLocation <- function(test, values) {
  near <- 1e-8 * stats::sd(values, na.rm = TRUE)
  found <- intersect(c("conf.int", "estimate"), names(test))
  test[found] <- lapply(test[found], function(places) replace(places, which(abs(places) < near), 0))
  test
}

# Designs in files of earlier versions don't say who has made them, and count their center points apart.
as_designs_are_now <- function(design) {
  info <- attr(design, "design.info")
  if ("creator" %in% names(info)) return(design)
  if (grepl("[.]blocked$", info$type)) {
    stop("An earlier version has made this design, whose blocks can't be extended. Make a new design.", call. = FALSE)
  }
  info$creator <- "Kivora"
  if (grepl("[.]center$", info$type)) info[c("ncube", "nruns")] <- list(info$nruns, info$nruns + info$ncenter)
  structure(design, design.info = info)
}

# By which missing numbers of SPSS bear their reasons in R's files of earlier versions (see file_missing_kinds.R).
earlier_marks_of <- function(kinds) 256L + as.integer(round(1000 * as_numbers(kinds)) %% 523987)
