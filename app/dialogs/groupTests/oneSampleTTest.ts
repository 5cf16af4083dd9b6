import { defineDialog, dstVariableList, numeric, rString, srcVariableList } from '../base';
import { alternative, confidence, nullValue } from './hypothesis';
import { effectSizeArguments, effectSizesOfOne, missingValues } from './tTestOptions';

interface Own {
  id: string;
  name: string;
  icon: string;
  /** The R text of the test, from the variables and the arguments that say how to test them. */
  test(dataset: string, variables: string[], how: Record<string, string | boolean>): string;
}

export const oneSampleTTest = ({ id, name, icon, test }: Own) =>
  defineDialog({
    id,
    title: 't-test, One Sample',
    name,
    icon,
    splitProcessing: false,

    left: { content_var: srcVariableList({ action: 'move' }) },
    right: {
      tvarbox1: dstVariableList({ label: 'Select variables', filter: numeric, required: true }),
      ...alternative('Alternative hypothesis', {
        twosided: 'Population mean !=mu',
        greater: 'Population mean > mu',
        less: 'Population mean < mu',
      }),
      testval: nullValue('Test value (mu)'),
      conflevel: confidence('Confidence interval:'),
    },
    bottom: { effects: effectSizesOfOne, MissingVals: missingValues('Missing values') },

    code: ({ tvarbox1, testval, conflevel, gpbox2, Missvals, ...sizes }, { dataset }) =>
      test(dataset, tvarbox1, {
        mu: testval,
        'conf.level': conflevel,
        alternative: rString(gpbox2),
        ...effectSizeArguments(sizes),
        missing: Missvals,
      }),

    help: {
      r: 'help(t.test, package=stats)',
      body: `
**Description**

Tests whether the mean of a variable differs from a value that you expect, \`mu\`. Each variable gets its own test. The
test asks for values that are roughly normally distributed, or for a large sample.

**Usage**

    people %>%
      dplyr::select(height, weight) %>%
      KivoOneSmTTest(mu = 70, conf.level = 0.95, alternative = "two.sided", cohens_d = TRUE, missing = 0) %>%
      KivoFormat()

**Arguments**

- \`varNamesOrVarGlobalIndices\`, \`datasetNameOrDatasetGlobalIndex\`: the variables and the dataset, where the data is
  not piped in
- \`mu\`: the expected mean
- \`conf.level\`: how sure the interval is to hold the true mean
- \`alternative\`: "two.sided", or "greater" or "less" where only one direction matters
- \`missing\`: 0 uses all values of each variable; 1 leaves out rows that lack a value in any of them
- \`cohens_d\`, \`hedges_g\`: how far the mean is from \`mu\`, in standard deviations; \`cohensd_correction\` and
  \`hedgesg_correction\` correct it for small samples

**Details**

The result is a list: what describes the samples, the tests, and the effect sizes. A small p-value speaks against a true
mean of \`mu\`. Without its correction, Hedges' g is the same as Cohen's d.

**Package**

stats

**Help**

For more, run \`help(t.test, package=stats)\`.`,
    },
  });
