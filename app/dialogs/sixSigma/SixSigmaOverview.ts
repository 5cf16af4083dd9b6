import { defineDialog, markdownVar } from '../base';

const part = (number: number) =>
  `- [Part-${number}](https://datascienceplus.com/six-sigma-dmaic-series-in-r-part-${number}/)`;

export const SixSigmaOverview = defineDialog({
  id: 'SixSigmaOverview',
  title:
    'A few reference tutorials found on the internet for SixSigma and QCC functionality that you may find helpful',
  name: 'SixSigma Overview',
  icon: 'ti-school',
  description: 'Has links to tutorials on Six Sigma and on quality control charts.',
  datasetRequired: false,

  page: {
    lbl1: markdownVar({
      label: `
### SixSigma five part tutorial

${[1, 2, 3, 4, 5].map(part).join('\n')}

### QCC - quality control charting tutorial

- [Quality control charting](https://cran.r-project.org/web/packages/qcc/vignettes/qcc_a_quick_tour.html)`,
    }),
  },
});
