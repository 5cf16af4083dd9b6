# Estimated marginal means, and what is made of them: the notes below the table say how.

result_parts.emmGrid <- function(object) result_parts(summary(object))

result_parts.summary_emm <- function(object) {
  notes <- unique(gsub("\\s*\n\\s*", " ", attr(object, "mesg")))
  part <- result_parts.data.frame(as.data.frame(object))[[1]]
  part$labels <- list()
  part$notes <- notes
  list(part)
}
