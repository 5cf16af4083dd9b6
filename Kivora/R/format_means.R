# Estimated marginal means, and what is made of them: the notes below the table say how.

result_parts.emmGrid <- function(object) result_parts(summary(object))

result_parts.summary_emm <- function(object) {
  notes <- unique(gsub("\\s*\n\\s*", " ", attr(object, "mesg")))
  estimates <- object[[attr(object, "estName")]]
  if (length(estimates) && all(is.na(estimates))) {
    return(list(text_part("These can't be estimated: the data do not tell all terms of the model apart.")))
  }
  if (length(object$p.value) > 1 && identical(attr(object, "adjust"), "none")) {
    notes <- c(notes, "The p-values are not adjusted for the number of comparisons.")
  }
  part <- result_parts.data.frame(as.data.frame(object))[[1]]
  part$labels <- list()
  part$notes <- notes
  list(part)
}
