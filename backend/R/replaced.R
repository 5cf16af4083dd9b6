# Functions of base R that behave differently in this session.

replace_functions <- function() {
  # Without a prompt, browser() would leave the whole session in its step-by-step mode.
  replace_function("browser", function(...) message("browser() is passed over: code cannot be halted here."))
  # A long computation that tells how far it is must be heard while it runs, and R has no other moment to look.
  for (name in c("cat", "print")) replace_function(name, followed_by(get(name, baseenv()), hear_running_code))
}

replace_function <- function(name, new) {
  unlockBinding(name, baseenv())
  assign(name, new, baseenv())
  lockBinding(name, baseenv())
}

followed_by <- function(original, react) {
  body(original) <- call("{", call("on.exit", as.call(list(react))), body(original))
  original
}
