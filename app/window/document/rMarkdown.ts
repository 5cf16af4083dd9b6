import { rString } from '../../shared/rText';
import { fenced, readChunk } from '../output/chunks';
import { header } from './header';
import { apart, fence, type SavedGroup, type SavedResult } from './savedGroups';

/** The first two are attached in the program, too. dplyr comes after them, as its select() is meant. */
const packages =
  'MASS ggplot2 plyr dplyr rmarkdown kableExtra Kivora gdata stringr openxlsx haven readr readxl data.table foreign';

/** In the report of whoever lacks what the program brings along. */
const isMissing =
  '**This report calls the R package Kivora, which is missing here, and so are its results. It comes with Kivora ' +
  "Statistics and lies in the program's folder. There, type in R:** " +
  '`install.packages("remotes"); remotes::install_local("Kivora")`';

/** That of a chart's page, in inches. */
const usualSize = [8.3, 5];

/** Whoever knits the text may lack some of the packages, and all that the program has open. */
const setUp = (libraryFolder: string) => `
${fence}{r setup-libraries, echo= FALSE, eval= TRUE, include = FALSE}
# The packages that came with Kivora Statistics
.libPaths(c(.libPaths(), ${rString(libraryFolder)}))
${packages
  .split(' ')
  .map((name) => `library(${name}, logical.return = TRUE)`)
  .join('\n')}


# Knitting to PDF needs this package.
# library(tinytex)
${fence}

${fence}{r setup-knitr-options, include=FALSE}
# Times mean what the clock on the wall said, without summer time. R takes them so in UTC.
Sys.setenv(KIVORA_ZONE = Sys.timezone(), TZ = "UTC")
# Show the code and run it; an error stands in the text and the rest goes on.
knitr::opts_chunk$set(echo = TRUE, eval = TRUE)
# In inches. Charts that need more room say so.
knitr::opts_chunk$set(fig.width = ${usualSize[0]}, fig.height = ${usualSize[1]})
# Models compare each level with the first one, also where levels have an order, as they did in the program.
options(contrasts = c(unordered = "contr.treatment", ordered = "contr.treatment"))
knitr::opts_chunk$set(error = TRUE)
# All Python chunks run in one session; without either package, each has its own.
knitr::opts_chunk$set(
  python.reticulate = requireNamespace("reticulate", quietly = TRUE), engine.path = list(python = Sys.which("python3"))
)
if (isNamespaceLoaded("Kivora")) knitr::knit_engines$set(python = KivoPythonEngine)
# One graphics device for all chunks.
# knitr::opts_knit$set(global.device = TRUE)
# Keep every plot.
knitr::opts_knit$set(fig.keep = 'all')
# Results are shown as they are written.
knitr::opts_chunk$set(results='asis')
# Results are shown as text.
# knitr::opts_chunk$set(results='markup')
# What R prints keeps its lines.
knitr::opts_chunk$set(render = function(x, ...) {
  # The names on the axes of charts have room, as in the program.
  if (isNamespaceLoaded("Kivora") && inherits(x, "ggplot") && !inherits(x, "patchwork")) {
    grid::grid.newpage()
    return(grid::grid.draw(KivoChartGrob(x)))
  }
  printed <- utils::capture.output(shown <- knitr::knit_print(x, ...))
  if (length(printed)) knitr::asis_output(paste(c("\\n~~~", printed, "~~~\\n"), collapse = "\\n")) else shown
})
${fence}

${fence}{r Kivo-config, eval= TRUE, include = FALSE}
if (isNamespaceLoaded("Kivora")) {
  # Forget tables that earlier runs have held back.
  KivoGetHoldFormatObjList()
  # The usual looks of tables, and colors of groups in charts.
  KivoSetHtmlStylingSetting()
  KivoGroupColors()
}
# KivoSetDecimalDigitSetting(2)
# KivoSetEngNotationSetting(TRUE)
# KivoSetRound(TRUE)
# KivoSetPvalueDisplaySetting(FALSE)
# End of the set-up.
${fence}

${fence}{r Kivo-missing, echo = FALSE}
if (!isNamespaceLoaded("Kivora")) cat(${rString(isMissing)})
${fence}

<style>:is(th, td) { padding: 2px 10px; }</style>

`;

/** The code under its titles, for R to make a report of. */
export function writeRMarkdown(groups: SavedGroup[], name: string, libraryFolder: string): string {
  const isSplit = groups.some(({ rows }) => rows.some(({ code }) => code.includes('KivoSetDataFrameSplit(')));
  const body = groups.map(({ title, dialog, rows }) => {
    const { dataset, byGroup } = Object(dialog?.dialog);
    const write = isSplit && byGroup && dataset ? (code: string) => followSplit(code, dataset) : String;
    return (
      (title && `\n# ${title}\n`) +
      rows.map((row) => `\n${apart(sized(write(row.code), row.results))}\n`).join('')
    );
  });
  return header(name) + setUp(libraryFolder) + body.join('');
}

/** Asks for a page as large as that of the charts in the results. */
function sized(cell: string, results: SavedResult[]): string {
  const pages = results.flatMap((result) =>
    'markup' in result ? [...result.markup.matchAll(/class='svglite' viewBox='0 0 ([\d.]+) ([\d.]+)'/g)] : [],
  );
  // Their letters are a quarter larger than those of a page that is printed.
  const size = [1, 2].map((at) => Math.floor(Math.max(...pages.map((page) => Number(page[at]) / 9))) / 10);
  if (!pages.length || String(size) === String(usualSize)) return cell;
  return cell.replace(/^```\{r\}/, `\`\`\`{r, fig.width=${size[0]}, fig.height=${size[1]}}`);
}

/** R alone knows nothing of a split. What changes a dataset works on the whole. */
function followSplit(cell: string, dataset: string): string {
  const { lang, code = '' } = readChunk(cell) ?? {};
  if (lang !== 'r' || code.includes('KivoLoadRefresh')) return cell;
  return fenced(`KivoByGroup(${rString(dataset)}, {\n${code}\n})`);
}
