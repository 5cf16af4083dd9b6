import {
  defineDialog,
  dstVariable,
  dstVariableList,
  makesGroups,
  numeric,
  rString,
  srcVariableList,
} from '../base';
import { alternative, confidence } from './hypothesis';
import { effectSizeArguments, effectSizesOfTwo, missingValues } from './tTestOptions';

interface Own {
  id: string;
  name: string;
  icon: string;
  /** The R text of the test, from the variables, the one that makes the groups, and how to test them. */
  test(dataset: string, variables: string[], group: string, how: Record<string, string | boolean>): string;
}

export const twoGroupTTest = ({ id, name, icon, test }: Own) =>
  defineDialog({
    id,
    title: 't-test, Independent Samples',
    name,
    icon,
    splitProcessing: false,

    left: { content_var: srcVariableList({ action: 'move' }) },
    right: {
      Target: dstVariableList({ label: 'Select variables', filter: numeric, required: true }),
      Target2: dstVariable({ label: 'Factor variable with 2 levels', ...makesGroups, required: true }),
      ...alternative('Alternative hypothesis', {
        twosided: 'group1 != group2',
        greater: 'group1 > group2',
        less: 'group1 < group2',
      }),
      conflevel: confidence('Confidence Interval:'),
    },
    bottom: { effects: effectSizesOfTwo, MissingVals: missingValues('Missing Values') },

    code: ({ Target, Target2, conflevel, gpbox2, Missvals, ...sizes }, { dataset }) =>
      test(dataset, Target, Target2, {
        'conf.level': conflevel,
        alternative: rString(gpbox2),
        ...effectSizeArguments(sizes),
        missing: Missvals,
      }),

    help: {
      r: "help(t.test, package ='stats')",
      body: `
**Description**

Tests whether the means of two groups differ. Each variable gets its own test, in two forms: with the variance that both
groups share, and with a variance for each group. Look at the second when you are not sure that the groups vary alike.

**Usage**

    people %>%
      dplyr::group_by(sex) %>%
      dplyr::select(height, weight, sex) %>%
      KivoIndSmTTest(conf.level = 0.95, alternative = "two.sided", cohens_d = TRUE, missing = 0) %>%
      KivoFormat()

**Arguments**

- \`varNamesOrVarGlobalIndices\`, \`datasetNameOrDatasetGlobalIndex\`: the variables and the dataset, where the data is
  not piped in
- \`group\`: the variable that makes the two groups; the first one is that of its first level
- \`conf.level\`: how sure the interval is to hold the true difference
- \`alternative\`: "two.sided", or "greater" or "less" for how the first group compares with the second
- \`missing\`: 0 uses all values of each variable; 1 leaves out rows that lack a value in any of them
- \`cohens_d\`, \`hedges_g\`, \`glass_d\`: the difference in standard deviations, those of both groups or, with Glass's
  delta, of the second; \`cohensd_correction\`, \`hedgesg_correction\` and \`glassd_correction\` correct it for small
  samples

**Details**

The result is a list: what describes the groups, the tests, and the effect sizes. A small p-value speaks against equal
means. Without its correction, Hedges' g is the same as Cohen's d.

**Package**

stats

**Help**

For more, run \`help(t.test, package = stats)\`.`,
    },
  });
