import { quoted, rCall, rString, when } from '../base';
import { showTable } from '../base/results';
import { crossTable } from './crossTable';

export const crossTabMultiWayLegacy = crossTable({
  id: 'crossTabMultiWayLegacy',
  name: 'Crosstab (Legacy)',
  icon: 'ti-history',
  longTable: ['Long table output format', 'Long table'],
  write: (dataset, { row, column, layer, weight, wanted }) =>
    showTable(
      rCall('KivoCrossTable', {
        x: `c(${quoted(row)})`,
        y: `c(${quoted(column)})`,
        layers: when(layer.length, `c(${quoted(layer)})`),
        weight: weight && rString(weight),
        datasetname: rString(dataset),
        ...wanted,
      }),
    ),
  usage: `
KivoCrossTable(x = "town", y = "answer", layers = "sex", datasetname = "people", chisq = TRUE) %>%
  KivoFormat()`,
});
