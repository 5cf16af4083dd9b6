import {
  checkbox,
  comboBox,
  defineDialog,
  dstVariableList,
  labelVar,
  numeric,
  r,
  rString,
  srcVariableList,
  when,
} from '../base';

export const sortDataset = defineDialog({
  id: 'sortDataset',
  title: 'Sort Dataset',
  name: 'Dataset',
  icon: 'ti-sort-descending',
  description: 'Sorts the rows by one or more numeric variables, all ascending or all descending.',
  splitProcessing: false,

  left: {
    label1: labelVar({ label: 'Sort Options', h: 5 }),
    content_var: srcVariableList({ action: 'move' }),
  },
  right: {
    selectctrl: comboBox({
      label: 'Specify a sort order, select asc for ascending, desc for descending.',
      options: ['asc', 'desc'],
      default: 'asc',
      required: true,
    }),
    target: dstVariableList({
      label: 'Select the variable(s) you want to sort by',
      filter: numeric,
      required: true,
    }),
    showResultsinOutput: checkbox({ label: 'Show results in output window' }),
  },
  checkFirst: ['target'],

  code({ selectctrl, target, showResultsinOutput }, { dataset }) {
    const order = selectctrl === 'desc' ? target.map((name) => `desc(${name})`) : target;
    const header = rString(`Output sorted by ${selectctrl}`);
    return r`
      require(dplyr)
      ${dataset} <- ${dataset} %>% arrange(${order})
      KivoLoadRefresh(${rString(dataset)})
      ${when(showResultsinOutput, `KivoFormat(${dataset}, singleTableOutputHeader = ${header})`)}
    `;
  },
});
