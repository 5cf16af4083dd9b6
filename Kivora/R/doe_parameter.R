#' Cross two designs
#'
#' Makes one of Taguchi's parameter designs: each run of the inner design, which varies what people can control, meets
#' all runs of the outer one, which varies what disturbs.
#' @param inner,outer the two designs
#' @param direction `"long"` for a row for each measurement, `"wide"` for a row for each run of the inner design
#' @param responses the names of the columns for what is measured
#' @examples
#' recipe <- KivoDOEFullFactorial(list(time = c(5, 10), heat = c(60, 80)))
#' kitchen <- KivoDOEFullFactorial(list(oven = c("old", "new")))
#' KivoDOEParameterDesign(recipe, kitchen, "wide", "taste")
KivoDOEParameterDesign <- function(inner, outer, direction = "long", responses = NULL) {
  for (design in list(list(inner, substitute(inner)), list(outer, substitute(outer)))) {
    if (!inherits(design[[1]], "design")) {
      stop("Selected design ", deparse1(design[[2]]), " is not a design object", call. = FALSE)
    }
  }
  parts <- list(design_info(inner), design_info(outer))
  factors <- c(parts[[1]]$factor.names, parts[[2]]$factor.names)
  if (anyDuplicated(names(factors))) {
    stop("Both designs have the factor ", names(factors)[anyDuplicated(names(factors))], ".", call. = FALSE)
  }
  plain <- lapply(list(inner, outer), function(design) as.data.frame(unclass(design), optional = TRUE))
  plain[[2]] <- plain[[2]][names(parts[[2]]$factor.names)]
  runs <- c(nrow(inner), nrow(outer))
  info <- list(
    type = "param", nruns = prod(runs), nfactors = length(factors), factor.names = factors,
    nlevels = unname(lengths(factors)), inner = names(parts[[1]]$factor.names),
    outer = names(parts[[2]]$factor.names), cross.types = lapply(parts, `[[`, "type"), cross.nruns = runs,
    replications = 1, repeat.only = FALSE, randomize = parts[[1]]$randomize, seed = parts[[1]]$seed
  )
  if (direction == "long") {
    data <- cbind(plain[[1]][rep(seq_len(runs[1]), each = runs[2]), , drop = FALSE],
                  plain[[2]][rep(seq_len(runs[2]), runs[1]), , drop = FALSE])
    data[responses] <- NA_real_
    info$response.names <- responses
    return(as_design(data, info, seq_len(prod(runs))))
  }
  measured <- as.vector(outer(seq_len(runs[2]), responses %||% "y", function(run, name) paste(name, run, sep = ".")))
  data <- plain[[1]]
  data[measured] <- NA_real_
  info[c("type", "nruns", "nfactors", "factor.names", "nlevels")] <- list(
    "paramwide", runs[1], length(parts[[1]]$factor.names), parts[[1]]$factor.names, parts[[1]]$nlevels
  )
  info$outer <- plain[[2]]
  info$response.names <- measured
  as_design(data, info, standard_rows(inner))
}
