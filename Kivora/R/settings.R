# How later output looks and how later datasets are made: what the user chose in the workbench's settings.
settings <- list2env(list(
  decimal_digits = 4, scientific = TRUE, actual_p_values = TRUE, drop_asterisk = FALSE,
  most_tables = 99, most_rows = 2000, most_columns = 99, echo = FALSE,
  html = TRUE, latex = FALSE, table_theme = "kable_styling", table_font = "PT Sans", table_font_size = 12,
  fixed_header = TRUE, latex_column_space = 4, help_server = "R_parallel", most_factor_levels = 30
), parent = emptyenv())

set <- function(...) invisible(list2env(list(...), settings))

KivoSetDecimalDigitSetting <- function(decimalDigitSetting = 4) set(decimal_digits = decimalDigitSetting)

KivoSetEngNotationSetting <- function(engNotationSetting = TRUE) set(scientific = engNotationSetting)

KivoSetPvalueDisplaySetting <- function(showActualPValueInOutput = TRUE, pvalueDropAsterisk = FALSE) {
  set(actual_p_values = showActualPValueInOutput, drop_asterisk = pvalueDropAsterisk)
}

KivoSetTableDisplayLimits <- function(maxOutputTables = 99, maxRowLimit = 2000, maxColLimit = 99) {
  set(most_tables = maxOutputTables, most_rows = maxRowLimit, most_columns = maxColLimit)
}

KivoSetRCommandDisplaySetting <- function(echo = FALSE, echoInline = echo) set(echo = echo || echoInline)

KivoSetKableAndRmarkdownFormatting <- function(KivoKableFormatting = TRUE, KivoRmarkdownFormatting = FALSE,
                                               KivoLaTeXFormatting = FALSE, KivoTextFormatting = FALSE) {
  set(html = KivoKableFormatting && !KivoTextFormatting, latex = KivoLaTeXFormatting)
}

# The other arguments belong to the tables' styling package, which only the formatter calls.
KivoSetHtmlStylingSetting <- function(tableTheme = "kable_styling", fontFamily = "PT Sans", fontSize = 12,
                                      columHeaderScrollFixed = FALSE, ...) {
  set(
    table_theme = tableTheme, table_font = fontFamily, table_font_size = fontSize,
    fixed_header = columHeaderScrollFixed, styling = list(...)
  )
}

# "R_parallel": help pages come from R's own help server; "R_none": there is none, and help is text.
KivoSetRHelpHTTPServer <- function(RHelpHTTPServer = "R_parallel") set(help_server = RHelpHTTPServer)

# A text column with more distinct values does not become a factor; -1 means no limit.
KivoSetMaxFactor <- function(maxFactor = 30) set(most_factor_levels = maxFactor)

KivoSetLaTexColSpacing <- function(colSpacing = 4) set(latex_column_space = colSpacing)
