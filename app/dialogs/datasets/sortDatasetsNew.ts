import {
  anyVariable,
  checkbox,
  defineDialog,
  labelVar,
  r,
  rString,
  srcVariableList,
  when,
  wrapControl,
} from '../base';
import { inNaturalOrder } from '../base/naturalOrder';

export const sortDatasetsNew = defineDialog({
  id: 'sortDatasetsNew',
  title: 'Sort Dataset',
  name: 'Sort',
  icon: 'ti-arrows-sort',
  description: 'Sorts the rows by one or more variables, each ascending or descending.',
  splitProcessing: false,

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    sortOrder: wrapControl({
      label: 'Sort Options',
      upperdesc: 'Specify a sort order, select asc for ascending, desc for descending',
      lowerdesc: 'Drag and drop the variables you want to sort',
      options: [
        { name: 'asc', wrapped: '%' },
        { name: 'desc', wrapped: 'desc(%)' },
      ],
      filter: anyVariable,
      required: true,
    }),
    label1: labelVar({
      label:
        '**To sort a variable in descending order, you must select desc from the sort options and move the variable you want to sort by.',
    }),
    label2: labelVar({
      label: 'ONLY WHEN YOU SEE DESC(VARIABLE NAME) IN THE LIST IS THE VARIABLE SORTED IN DESCENDING ORDER',
    }),
    showResultsinOutput: checkbox({ label: 'Show results in output' }),
  },
  widths: [3, 9],

  code({ sortOrder, showResultsinOutput }, { dataset, columns }) {
    // By the alphabet, 01.12.2025 comes before 02.01.2025, and Week 10 before Week 2.
    const order = sortOrder.map((term) => {
      const descending = /^desc\((.*)\)$/.exec(term)?.[1];
      const name = descending ?? term;
      const by = inNaturalOrder(name, columns);
      return descending ? `desc(${by})` : by;
    });
    return r`
      require(dplyr)
      ${dataset} <- ${dataset} %>% dplyr::arrange(${order})
      KivoLoadRefresh(${rString(dataset)})
      ${when(showResultsinOutput, `KivoFormat(${dataset})`)}
    `;
  },
});
