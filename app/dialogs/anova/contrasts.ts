/** The means of groups in a fitted model, and how to compare them. */
import { comboBox, rCall, rName, rString } from '../base';

/** The methods of `emmeans::contrast`. */
export const contrastMethod = (label = 'Compare Means using:') =>
  comboBox({
    label,
    options: [
      'pairwise',
      'revpairwise',
      'poly',
      'trt.vs.ctrl1',
      'trt.vs.ctrlk',
      'eff',
      'def',
      'consec',
      'mean_chg',
    ],
    default: 'pairwise',
  });

export const pValueAdjustment = (initial: string) =>
  comboBox({
    label: 'Method for adjusting p-values',
    options: [
      'holm',
      'BY',
      'bonferroni',
      'fdr',
      'hochberg',
      'BH',
      'hommel',
      'none',
      'mvt',
      'scheffe',
      'sidak',
      'tukey',
    ],
    default: initial,
  });

/** R text that keeps the marginal means of each term of a model, under its name, in `KivoMeans`. */
export const keepMeans = (model: string, terms: string[]) => {
  const means = terms.map((term) => [rName(term), `emmeans::emmeans(${model}, ~ ${term})`]);
  return `KivoMeans <- ${rCall('list', Object.fromEntries(means))}`;
};

export const meansOf = (term: string) => `KivoMeans$${rName(term)}`;

/** R text that compares means as the person has chosen, also apart for each level of `by`. */
export const compare = (means: string, { combon, adjust }: { combon: string; adjust: string }, by = '') =>
  rCall('emmeans::contrast', means, {
    // Each mean against all others; the package has another name for it.
    method: rString(combon === 'def' ? 'del.eff' : combon),
    by: by && rString(by),
    adjust: rString(adjust),
  });
