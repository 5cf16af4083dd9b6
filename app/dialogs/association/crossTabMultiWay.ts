import { quoted, r, rCall, rString, when } from '../base';
import { crossTable } from './crossTable';

export const crossTabMultiWay = crossTable({
  id: 'crossTabMultiWay',
  name: 'Crosstab',
  icon: 'ti-table',
  longTable: [
    'Output format',
    'Long table (Keep width of output table fixed when many levels in column variables)',
  ],
  write(dataset, { row, column, layer, weight, wanted }) {
    const several = row.length + column.length > 2;
    const roles = { x: when(several, `c(${quoted(row)})`), y: when(several, `c(${quoted(column)})`) };
    return r`
      ${dataset} %>%
        dplyr::select(${[...row, ...column, ...layer, ...(weight ? [weight] : [])]}) %>%
        ${rCall('KivoCrossTable', { ...roles, weight: weight && rString(weight), ...wanted })} %>%
        KivoFormat()
    `;
  },
  usage: `
people %>%
  dplyr::select(town, answer, sex) %>%
  KivoCrossTable(chisq = TRUE, prop.r = TRUE) %>%
  KivoFormat()`,
});
