# How far names below a chart lean so that none covers the next: not at all, aslant, or upright where they are many.
# Panels that stand beside each other share the room.
KivoNameAngle <- function(names, panels = 1) {
  names <- unique(as.character(names))
  names <- names[!is.na(names)]
  count <- panels * length(names)
  if (count * max(nchar(names), 0) < 90) 0 else if (count > 30) 90 else 45
}

# Names as people order them, with Week 2 before Week 10.
KivoNameOrder <- function(names) {
  keys <- as.character(names)
  numbers <- gregexpr("[0-9]+([.][0-9]+)?", keys)
  regmatches(keys, numbers) <- lapply(regmatches(keys, numbers), function(texts) sprintf("%025.6f", as.numeric(texts)))
  names[order(keys)]
}
