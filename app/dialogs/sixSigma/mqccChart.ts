import { checkbox, defineDialog, dstVariableList, r, rCall, rString, srcDataSetList, when } from '../base';

const byName = (datasets: string[]) => rCall('list', ...datasets.map((name) => ({ [name]: name })));

export const mqccChart = defineDialog({
  id: 'mqccChart',
  title: 'Multivariate Quality Control Chart (mqcc)',
  name: 'MQCC Chart',
  icon: 'ti-chart-arrows',

  left: { dataset_var: srcDataSetList({ action: 'move' }) },
  right: {
    summaryPrintChk: checkbox({ label: 'Print summary in addition to chart' }),
    dataSelected: dstVariableList({
      label: 'Data (select one or more datasets/matrices ) to chart',
      filter: 'Dataset',
      required: true,
    }),
    newDataSelected: dstVariableList({
      label: 'New data (select one or more datasets/matrices ) to chart',
      filter: 'Dataset',
    }),
    limitsChk: checkbox({
      label: 'If control limits (Phase I) must be computed and plotted',
      state: 'checked',
    }),
    pred_limitsChk: checkbox({ label: 'If prediction limits (Phase II) must be computed and plotted' }),
  },

  code({ dataSelected: data, newDataSelected: added, ...chosen }) {
    const single = data.length === 1;
    // Several tables of new samples are one below the other.
    const newdata = single ? (added.length > 1 ? rCall('rbind', ...added) : added.join()) : byName(added);
    return r`
      KivoChart <- ${rCall('KivoMultivariateChart', single ? data.join() : byName(data), {
        type: single ? '"T2.single"' : '"T2"',
        newdata: when(added.length, newdata),
        limits: chosen.limitsChk,
        'pred.limits': chosen.pred_limitsChk,
        'data.name': rString(data.join(', ')),
      })}
      plot(KivoChart)
      ${when(chosen.summaryPrintChk, 'KivoFormat(summary(KivoChart))')}
      rm(KivoChart)`;
  },

  help: {
    title: 'Multivariate Quality Control Chart(mqcc)',
    r: 'help(KivoMultivariateChart, package = Kivora)',
    body: `
**Description**

Watches several characteristics at once with Hotelling's T². It finds samples in which they do not go together as usual, though
each may be within its own limits.

**Data**

- One dataset: a variable for each characteristic, and a row for each time they were measured
- Several datasets, one for each characteristic: in each, a row for each sample and a variable for each value in it. All have
  the same rows and equally many variables

New data have the same form. They are judged and have no say in the limits.

**Limits**

- Control limits (phase I) judge the data that the process is known by
- Prediction limits (phase II) judge new data. The chart has them whenever there are any`,
  },
});
