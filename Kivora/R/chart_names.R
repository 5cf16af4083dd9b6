# How far names below a chart lean so that none covers the next: not at all, aslant, or upright where they are many.
# Panels that stand beside each other share the room.
KivoNameAngle <- function(names, panels = 1) {
  names <- unique(as.character(names))
  names <- names[!is.na(names)]
  count <- panels * length(names)
  if (count * max(nchar(names), 0) < 90) 0 else if (count > 30) 90 else 45
}

# Makes a factor of names, with its levels as people order them: Week 2 before Week 10.
KivoNaturalOrder <- function(names) {
  known <- sort(unique(as.character(names)))
  numbers <- gregexpr("[0-9]+([.][0-9]+)?", known)
  keys <- known
  regmatches(keys, numbers) <- lapply(regmatches(known, numbers), function(texts) sprintf("%025.6f", as.numeric(texts)))
  factor(names, known[order(keys)])
}
