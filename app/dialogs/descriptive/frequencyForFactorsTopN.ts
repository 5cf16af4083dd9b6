import { defineDialog, dstVariableList, quoted, rCall, srcVariableList } from '../base';
import { showTable } from '../base/results';
import { levelCounts } from './levelCounts';

export const frequencyForFactorsTopN = defineDialog({
  id: 'frequencyForFactorsTopN',
  title: 'Summaries, factors only',
  name: 'Factors Only (Legacy)',
  icon: 'ti-category',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    subsetvars: dstVariableList({
      label: 'Response variables, 2 or more',
      filter: 'Numeric|Ordinal|Nominal',
      required: true,
    }),
    ...levelCounts,
  },

  code: ({ subsetvars, ChkboxShowOnlyTopFewFactors, txtNumTopFactorsToShow }, { dataset }) =>
    showTable(
      rCall('KivoFactorVariableAnalysis', {
        vars: `c(${quoted(subsetvars)})`,
        data: dataset,
        'show.only.top.factors': ChkboxShowOnlyTopFewFactors,
        'max.number.top.factors': txtNumTopFactorsToShow,
      }),
    ),

  help: {
    title: 'Factors only',
    body: `
**Description**

Counts how often each level of a factor occurs.

**Usage**

    KivoFactorVariableAnalysis(
      vars = c("town", "answer"), data = people, show.only.top.factors = TRUE, max.number.top.factors = 30) %>%
      KivoFormat()

**Arguments**

- \`vars\`, \`data\`: the factors and their dataset
- \`show.only.top.factors\`: whether only the most frequent levels get a count of their own
- \`max.number.top.factors\`: how many those are; all others are counted together

**Package**

Kivora`,
  },
});
