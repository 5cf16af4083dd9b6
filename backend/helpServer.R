# Serves R's help pages, and tells its port, for as long as the process runs whose number it is given. The second
# argument names the folder where that process puts pages of its own, such as lists of vignettes.
program <- as.integer(commandArgs(TRUE)[1])
folder <- commandArgs(TRUE)[2]
server <- asNamespace("tools")
answer <- server$httpd

# A page can run its function's examples, so pages of the web, which may have found the port, get none.
answer_own_pages <- function(path, query, body, headers) {
  asked <- rawToChar(headers)
  is_local <- grepl("(?im)^host: *(127\\.0\\.0\\.1|localhost):", asked, perl = TRUE)
  if (!is_local || grepl("(?im)^sec-fetch-site: *cross-site", asked, perl = TRUE))
    list("Open R's help from the program.", "text/plain", character(), 403L)
  else if (startsWith(path, "/session/")) list(file = file.path(folder, basename(path)), "text/html")
  else answer(path, query)
}
unlockBinding("httpd", server)
assign("httpd", answer_own_pages, server)

writeLines(format(tools::startDynamicHelp(TRUE)))
while (tools::pskill(program, 0)) Sys.sleep(2)
