\name{KivoLoadRefresh}
\alias{KivoLoadRefresh}
\title{Show a dataset in the grid}
\description{
Shows a data frame in the grid of Kivora Statistics, as it is now. Code that makes or changes a dataset ends with it.
In R alone it only gives the variables names that R code can use.
}
\usage{
KivoLoadRefresh(kivoDatasetName, load.dataframe = TRUE)
}
\arguments{
\item{kivoDatasetName}{the name of the data frame, as a text}
\item{load.dataframe}{with \code{FALSE}, nothing happens}
}
\examples{
bikes <- mtcars
KivoLoadRefresh("bikes")
}
