# Fetches a git repository of dialogs, or what is new in it. No argument, which any user of the machine could see, holds a
# secret.

clone_repository <- function(request) {
  key <- key_file(request$repo_key)
  on.exit(unlink(key$temporary))
  is_there <- dir.exists(file.path(request$target, ".git"))
  # Git refuses where the person's own changes would be lost.
  work <- if (is_there) {
    c("-C", request$target, "pull", "--quiet", "--ff-only", "--", request$repo, request$branch)
  } else {
    branch <- if (!is.null(request$branch)) c("--branch", request$branch)
    c("clone", "--quiet", "--depth", "1", branch, "--", request$repo, request$target)
  }
  result <- processx::run(
    "git",
    c(
      "-c", "credential.helper=", "-c", paste0("credential.helper=", login_from_environment),
      work
    ),
    env = c(
      "current",
      GIT_TERMINAL_PROMPT = "0",
      # Leaves out "ext", which runs a command that the address names.
      GIT_ALLOW_PROTOCOL = "https:http:ssh:git:file",
      GIT_SSH_COMMAND = paste("ssh -o BatchMode=yes -o StrictHostKeyChecking=accept-new", key$option),
      KIVORA_GIT_KEY = key$path,
      KIVORA_GIT_USER = request$repo_user,
      KIVORA_GIT_PASSWORD = request$repo_pass
    ),
    error_on_status = FALSE, timeout = 300
  )
  if (identical(result$status, 0L)) return(reply(request, type = "git_clone"))
  reason <- if (result$timeout) "The server did not answer in time." else trimws(result$stderr)
  # An address may hold a login.
  reason <- gsub("//[^/@ ]*@", "//", reason)
  advice <- if (is_there) "\nIf it stays so, remove the repository and add it again, in an empty folder."
  reply(request, type = "exception", message = paste0("The dialogs could not be fetched.\n", reason, advice))
}

login_from_environment <-
  "!f() { echo \"username=$KIVORA_GIT_USER\"; echo \"password=$KIVORA_GIT_PASSWORD\"; }; f"

# The SSH key is given as the path of its file or as its text.
key_file <- function(key) {
  if (is.null(key)) return(list())
  option <- "-o IdentitiesOnly=yes -i \"$KIVORA_GIT_KEY\""
  if (file.exists(key)) return(list(path = key, option = option))
  path <- tempfile("key")
  file.create(path)
  Sys.chmod(path, "600")
  writeLines(key, path)
  list(path = path, option = option, temporary = path)
}
