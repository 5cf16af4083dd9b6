# Python cells give results like R text.

run_python <- function(text, request, output) {
  output$begin(text)
  cell <- list(size = pictures$size, folder = plots_folder(), longest = longest_text, last = last_words)
  run_python_cell(text, cell, function(type, message) {
    if (type == "svg") output$show("svg", message) else output$say(type, message)
  })
}
