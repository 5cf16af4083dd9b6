import { checkbox, defineDialog, inputSpinner, labelVar, newDataset, r, rCall, rString, when } from '../base';
import { showTable } from '../base/results';
import { callOf, type Distribution, helpOn, parameterInputs, titled } from './distribution';

const count = (label: string, value: number) =>
  inputSpinner({ label, min: 1, max: 9999999, whole: true, value });

const noStatistics =
  "We don't calculate sample mean, sum or standard deviation when there is a single row or column";

const otherSeed = (seed: string) =>
  `The next samples need another seed than ${seed}, or they depend on these.`;

/** Draws random numbers into a new dataset. */
export const samples = (distribution: Distribution, dataset = `${distribution.name}Samples`) =>
  defineDialog({
    id: `sample${distribution.id.replace(/^./, (first) => first.toUpperCase())}Distribution`,
    ...titled(distribution, `Sample from ${distribution.name} Distribution`),

    page: {
      datasetname: newDataset('Enter name for dataset', dataset),
      ...parameterInputs(distribution),
      noofsamples: count('Number of samples (rows)', 1),
      noofobsrv: count('Number of observations (columns)', 100),
      seedval: count('Seed', 12345),
      labelAddToDs: labelVar({ label: 'Add to dataset', h: 5 }),
      smplmeans: checkbox({ label: 'Sample means', state: 'checked' }),
      smplsums: checkbox({ label: 'Sample sums' }),
      smplsd: checkbox({ label: 'Sample standard deviations' }),
    },

    code({ datasetname, noofsamples, noofobsrv, seedval, smplmeans, smplsums, smplsd, ...typed }) {
      const single = Number(noofsamples) === 1 || Number(noofobsrv) === 1;
      const draws = rCall('matrix', callOf(distribution, 'r', `${noofsamples} * ${noofobsrv}`, typed), {
        ncol: noofobsrv,
        dimnames: `list(paste0("sample", 1:${noofsamples}), paste0("obs", 1:${noofobsrv}))`,
      });
      const statistics = {
        sd: when(smplsd, 'apply(draws, 1, stats::sd)'),
        sum: when(smplsums, 'rowSums(draws)'),
        mean: when(smplmeans, 'rowMeans(draws)'),
      };
      return r`
        set.seed(${seedval})
        ${datasetname} <- local({
          draws <- ${draws}
          ${rCall('data.frame', 'draws', single ? {} : statistics)}
        })
        ${when(single, `KivoFormat(${rString(noStatistics)})`)}
        ${showTable(datasetname, `Samples from ${distribution.name} Distribution`, rString(otherSeed(seedval)))}
        KivoLoadRefreshDataframe(${rString(datasetname)})
      `;
    },

    help: helpOn(distribution, 'r', `Draws random numbers into a new dataset.`),
  });
