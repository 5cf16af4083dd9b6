#' How well two people agree
#'
#' `KivoKappa()` gives Cohen's kappa as [vcd::Kappa()] does: 1 when both always agree, and 0 when they agree no more than by
#' chance. `KivoAgreementPlot()` draws how often they do, and gives Bangdiwala's statistics.
#' @param ratings a table with a column for each of them
#' @param weights how much it counts when they nearly agree: `"Equal-Spacing"` goes by how far two categories are apart,
#'   `"Fleiss-Cohen"` by the square of that
#' @param conf.level the confidence level
#' @examples
#' ratings <- data.frame(Ann = c("good", "bad", "good", "good"), Ben = c("good", "bad", "bad", "good"))
#' KivoKappa(ratings)
#' KivoAgreementPlot(ratings)
KivoKappa <- function(ratings, weights = "Equal-Spacing", conf.level = 0.95) {
  counts <- KivoRatingTable(ratings)
  if (nrow(counts) < 2) stop("All ratings are the same: there is nothing to compare.", call. = FALSE)
  given <- lapply(1:2, function(rater) names(which(apply(counts, rater, sum) > 0)))
  if (!length(intersect(given[[1]], given[[2]]))) {
    stop("The two have no rating in common: one gave ", toString(given[[1]], 60), ", the other ", toString(given[[2]], 60),
         ". What means the same must be called the same: Variables > Recode.", call. = FALSE)
  }
  kappa <- vcd::Kappa(counts, weights)
  found <- cbind(rbind(kappa$Unweighted, kappa$Weighted), stats::confint(kappa, level = conf.level))
  dimnames(found) <- list(
    c("Unweighted", paste0("Weighted (", weights, ")")), c("Kappa", "Std Err", "Lower", "Upper")
  )
  with_note(found, c(
    table_of_counts_note(counts), alike_note(rownames(counts)) %||% KivoOrderNote(counts), KivoLongNote(ratings)
  ))
}

#' @rdname KivoKappa
KivoAgreementPlot <- function(ratings) {
  counts <- KivoRatingTable(ratings)
  # The axes have room for the names of the categories, and for their own titles beyond these.
  longest <- min(30, max(2, nchar(unlist(dimnames(counts)))))
  below <- ceiling(longest / 5)
  beside <- ceiling(longest / 2)
  unlist(vcd::agreementplot(
    counts, main = "Agreement Plot", xscale = FALSE, yscale = FALSE, margins = c(below + 3, beside + 2, 4, 2),
    xlab = paste0(strrep("\n", below), names(dimnames(counts))[2]), xlab_rot = 30, xlab_just = "right",
    ylab = paste0(names(dimnames(counts))[1], strrep("\n", beside)), ylab_rot = 0, ylab_just = "right"
  ))
}
