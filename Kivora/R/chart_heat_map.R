# Draws variables of a dataset as colors, a row for each case, with trees that join the rows, or columns, that are
# alike. The rows bear the values of `rowVariable`. `Colv = Rowv` treats the columns of a symmetric table like its rows.
KivoHeatMap <- function(rowVariable, colVariables, main = NULL, Colv = FALSE, Rowv = TRUE, dendrogram = "row",
                        scale = "none", trace = "none", density.info = "none", na.rm = TRUE, noteForCells = TRUE,
                        notecol = "black", dataset) {
  # Rowv comes as a bare word here, which no variable stands behind.
  if (identical(substitute(Colv), quote(Rowv))) Colv <- "Rowv"
  data <- get_dataset(dataset)
  values <- data.matrix(data[colVariables])
  rownames(values) <- as.character(data[[rowVariable]])
  if (na.rm) values <- values[stats::complete.cases(values), , drop = FALSE]
  if (min(dim(values)) < 2) stop("A heat map needs at least two rows and two columns of values.", call. = FALSE)

  notes <- apply(values, 2, format, digits = 3)
  if (scale == "both") {
    values <- base::scale(values)
    scale <- "row"
  }
  trees <- c("row", "column")[c(!isFALSE(Rowv), !isFALSE(Colv))]
  if (dendrogram != "both") trees <- intersect(trees, dendrogram)
  size <- min(1.1, 30 / nrow(values))
  gplots::heatmap.2(
    values, Rowv, Colv, dendrogram = if (length(trees) == 2) "both" else c(trees, "none")[1], scale = scale,
    trace = trace, density.info = if (density.info %in% c("none", "histogram")) density.info else "density",
    cellnote = if (noteForCells) notes else array("", dim(values)), notecol = notecol, notecex = size,
    col = grDevices::colorRampPalette(c("white", "steelblue")), tracecol = "tomato", main = main,
    key.title = NA, key.xlab = NA, lhei = c(1, 4), lwid = c(1, 5), cexRow = size, cexCol = 1.1,
    srtCol = if (ncol(values) > 12) 90 else 0,
    margins = c(4, min(20, 2 + max(nchar(rownames(values)), na.rm = TRUE) / 2))
  )
  invisible()
}
