\name{KivoFormat}
\alias{KivoFormat}
\title{Show a result as a table}
\description{
Shows any object of R as people publish it: a data frame, a test, a model or its summary, a text, or a list of them.
Decimals, p-values and looks follow the settings of Kivora Statistics.
}
\usage{
KivoFormat(object, singleTableOutputHeader = NULL, outputTableRenames = NULL,
  outputTableIndex = NULL, outputColumnIndex = NULL, outputColumnRenames = NULL,
  decimalDigitsRounding = KivoGetDecimalDigitSetting(),
  engNotationSetting = KivoGetEngNotationSetting(), perTableFooter = NULL, ...)
}
\arguments{
\item{object}{what to show}
\item{singleTableOutputHeader}{the title of the whole result}
\item{outputTableRenames}{the titles of its tables}
\item{outputTableIndex}{the tables to show, with a label for each: \code{c(tableone = 1, tabletwo = 3)}}
\item{outputColumnIndex, outputColumnRenames}{the columns to show and their names, by these labels:
\code{c(tableone = c(3, 5))}}
\item{decimalDigitsRounding}{how many decimals numbers have}
\item{engNotationSetting}{whether very large and very small numbers are written with a power of ten}
\item{perTableFooter}{a note below each table}
\item{...}{not used}
}
\value{The object itself, so that code can go on with it.}
\examples{
KivoFormat(t.test(extra ~ group, data = sleep), "Sleep")
}
