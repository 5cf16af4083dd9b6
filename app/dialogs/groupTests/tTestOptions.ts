/** The panels below the t-tests, and the arguments that they give the R call. */
import { checkbox, labelVar, optionsVar, radioButton } from '../base';
import type { Piece } from '../base/define';

/** An effect size and, beside it, its form for small samples. */
const effectSize = <const Group extends string>(no: Group, name: string) => {
  const buttons = {
    [`${no}NoCorrection`]: radioButton({ no, label: name, value: '0', state: 'checked' }),
    [`${no}Correct`]: radioButton({ no, label: `${name} with bias corrected`, value: '1' }),
  };
  return buttons as Record<`${Group}NoCorrection` | `${Group}Correct`, Piece<Record<Group, string>>>;
};

const commonSizes = {
  showEffectSizes: checkbox({ label: 'Display effect sizes' }),
  label3: labelVar({ label: "Options for Cohen's d", h: 6 }),
  ...effectSize('cohensd', "Cohen's d"),
  label4: labelVar({ label: "Options for Hedges' g", h: 6 }),
  ...effectSize('hedgesg', "Hedges' g"),
};

export const effectSizesOfOne = optionsVar({ name: 'Effect sizes', content: commonSizes });

export const effectSizesOfTwo = optionsVar({
  name: 'Effect sizes',
  content: {
    ...commonSizes,
    label5: labelVar({ label: "Options for Glass's delta", h: 6 }),
    ...effectSize('glassd', "Glass's delta"),
  },
});

export const missingValues = (heading: string) =>
  optionsVar({
    name: 'Options for missing values',
    content: {
      label2: labelVar({ label: heading, h: 6 }),
      Analysis: radioButton({ no: 'Missvals', label: 'Analysis by analysis', value: '0', state: 'checked' }),
      Listwise: radioButton({ no: 'Missvals', label: 'Listwise', value: '1' }),
    },
  });

interface Sizes {
  showEffectSizes: boolean;
  cohensd: string;
  hedgesg: string;
  glassd?: string;
}

/** Names the chosen effect sizes, as in `cohens_d = TRUE`; none of them unless they shall be shown. */
export function effectSizeArguments({ showEffectSizes, cohensd, hedgesg, glassd }: Sizes) {
  if (!showEffectSizes) return {};
  const chosen = [
    cohensd === '1' ? 'cohensd_correction' : 'cohens_d',
    hedgesg === '1' ? 'hedgesg_correction' : 'hedges_g',
    glassd && (glassd === '1' ? 'glassd_correction' : 'glass_d'),
  ];
  return Object.fromEntries(chosen.filter((name) => !!name).map((name) => [name, true]));
}
