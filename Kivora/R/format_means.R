# Estimated marginal means, and what is made of them: the notes below the table say how.

# Some adjustments compute p-values from random draws.
result_parts.emmGrid <- function(object) result_parts(with_seed(1, summary(object)))

result_parts.summary_emm <- function(object) {
  notes <- unique(gsub("\\s*\n\\s*", " ", attr(object, "mesg")))
  unknown <- is.na(object[[attr(object, "estName")]])
  reason <- "can't be estimated: the data do not tell all terms of the model apart."
  if (length(unknown) && all(unknown)) return(list(text_part(paste("These", reason))))
  if (any(unknown)) notes <- c(notes, paste(count(sum(unknown), "further row"), reason))
  if (length(object$p.value) > 1 && identical(attr(object, "adjust"), "none")) {
    notes <- c(notes, "The p-values are not adjusted for the number of comparisons.")
  }
  part <- result_parts.data.frame(as.data.frame(object)[!unknown, ])[[1]]
  part$labels <- list()
  list(with_note(part, notes))
}
