# How charts divide their axes, where ggplot2 looks at neither the names nor the steps of the values.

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

# Values such as whole numbers lie in even steps, and bins that don't fit these show peaks and gaps that are not in the
# data. Gives a width near that of so many bins, of which each holds as many steps; nothing for other values, whose bins
# may be of any width.
KivoBinWidth <- function(values, bins) {
  values <- sort(unique(as.numeric(values[is.finite(values)])))
  if (length(values) < 2) return()
  step <- min(diff(values))
  steps <- (values - values[1]) / step
  if (any(abs(steps - round(steps)) > 1e-3)) return()
  step * max(1, round(max(steps) / (bins - 1)))
}
