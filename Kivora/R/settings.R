# How later output looks and how later datasets are made: what the user chose in the workbench's settings.
settings <- list2env(list(
  decimal_digits = 4, scientific = TRUE, actual_p_values = TRUE, drop_asterisk = FALSE,
  most_tables = 99, most_rows = 2000, most_columns = 99, echo = FALSE,
  html = TRUE, latex = FALSE, table_theme = "kable_styling", table_font = "PT Sans", table_font_size = 12,
  fixed_header = TRUE, latex_column_space = 4, help_server = "R_parallel", most_factor_levels = 30
), parent = emptyenv())

set <- function(...) invisible(list2env(list(...), settings))

#' Settings of the output
#'
#' These functions say how later results look, and how later datasets are made. The window calls them when its settings
#' change, and exported reports begin with them.
#' @param decimalDigitSetting how many decimals numbers have
#' @examples
#' KivoSetDecimalDigitSetting(2)
#' KivoFormat(head(iris))
KivoSetDecimalDigitSetting <- function(decimalDigitSetting = 4) set(decimal_digits = decimalDigitSetting)

#' @rdname KivoSetDecimalDigitSetting
#' @param engNotationSetting whether very large and very small numbers are written with a power of ten
KivoSetEngNotationSetting <- function(engNotationSetting = TRUE) set(scientific = engNotationSetting)

#' @rdname KivoSetDecimalDigitSetting
#' @param showActualPValueInOutput whether to show very small p-values as they are, rather than as < 0.0001
#' @param pvalueDropAsterisk whether to leave out the stars beside them
KivoSetPvalueDisplaySetting <- function(showActualPValueInOutput = TRUE, pvalueDropAsterisk = FALSE) {
  set(actual_p_values = showActualPValueInOutput, drop_asterisk = pvalueDropAsterisk)
}

#' @rdname KivoSetDecimalDigitSetting
#' @param maxOutputTables,maxRowLimit,maxColLimit how many tables to show at most, and of each how many rows and columns
KivoSetTableDisplayLimits <- function(maxOutputTables = 99, maxRowLimit = 2000, maxColLimit = 99) {
  set(most_tables = maxOutputTables, most_rows = maxRowLimit, most_columns = maxColLimit)
}

#' @rdname KivoSetDecimalDigitSetting
#' @param echo,echoInline whether to show the R code with its results
KivoSetRCommandDisplaySetting <- function(echo = FALSE, echoInline = echo) set(echo = echo || echoInline)

#' @rdname KivoSetDecimalDigitSetting
#' @param KivoKableFormatting,KivoLaTeXFormatting,KivoTextFormatting whether tables are shown as such, as LaTeX, or as
#'   text
#' @param KivoRmarkdownFormatting not used
KivoSetKableAndRmarkdownFormatting <- function(KivoKableFormatting = TRUE, KivoRmarkdownFormatting = FALSE,
                                               KivoLaTeXFormatting = FALSE, KivoTextFormatting = FALSE) {
  set(html = KivoKableFormatting && !KivoTextFormatting, latex = KivoLaTeXFormatting)
}

#' @rdname KivoSetDecimalDigitSetting
#' @param tableTheme,fontFamily,fontSize how tables look
#' @param columHeaderScrollFixed whether the head of a table stays when it is scrolled
#' @param ... further settings of tables
KivoSetHtmlStylingSetting <- function(tableTheme = "kable_styling", fontFamily = "PT Sans", fontSize = 12,
                                      columHeaderScrollFixed = FALSE, ...) {
  set(
    table_theme = tableTheme, table_font = fontFamily, table_font_size = fontSize,
    fixed_header = columHeaderScrollFixed, styling = list(...)
  )
}

#' @rdname KivoSetDecimalDigitSetting
#' @param RHelpHTTPServer `"R_parallel"` opens help in the browser, `"R_none"` shows it as text
KivoSetRHelpHTTPServer <- function(RHelpHTTPServer = "R_parallel") set(help_server = RHelpHTTPServer)

#' @rdname KivoSetDecimalDigitSetting
#' @param maxFactor a text column with more distinct values does not become a factor; -1 means no limit
KivoSetMaxFactor <- function(maxFactor = 30) set(most_factor_levels = maxFactor)

#' @rdname KivoSetDecimalDigitSetting
#' @param colSpacing how far columns are apart in LaTeX
KivoSetLaTexColSpacing <- function(colSpacing = 4) set(latex_column_space = colSpacing)
