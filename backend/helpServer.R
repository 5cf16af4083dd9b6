# Serves R's help pages, and tells its port, for as long as the process runs whose number it is given.
program <- as.integer(commandArgs(TRUE))
server <- asNamespace("tools")
answer <- server$httpd

# A page can run its function's examples, so pages of the web, which may have found the port, get none.
answer_own_pages <- function(path, query, body, headers) {
  asked <- rawToChar(headers)
  is_local <- grepl("(?im)^host: *(127\\.0\\.0\\.1|localhost):", asked, perl = TRUE)
  if (is_local && !grepl("(?im)^sec-fetch-site: *cross-site", asked, perl = TRUE)) answer(path, query)
  else list("Open R's help from the program.", "text/plain", character(), 403L)
}
unlockBinding("httpd", server)
assign("httpd", answer_own_pages, server)

writeLines(format(tools::startDynamicHelp(TRUE)))
while (tools::pskill(program, 0)) Sys.sleep(2)
