import {
  defineDialog,
  dstVariableList,
  labelVar,
  numeric,
  r,
  radioButton,
  srcVariableList,
  when,
} from '../base';
import { aboutShape, describeGroups, distribution } from '../base/results';

export const NumericalStatisticalAnalysisDisHorizontal = defineDialog({
  id: 'NumericalStatisticalAnalysisDisHorizontal',
  title: 'Numerical Statistics, using summarize',
  name: 'Numerical Summaries, using summarize (Legacy)',
  icon: 'ti-layout-columns',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    tvarbox1: dstVariableList({ label: 'Selected Variables', filter: numeric, required: true }),
    tvarbox2: dstVariableList({ label: 'Group by', filter: 'Numeric|Ordinal|Nominal' }),
    label1: labelVar({ label: 'Display Options', h: 6 }),
    horizontal: radioButton({
      no: 'gpbox2',
      label: 'Horizontal display',
      value: 'horizontal',
      state: 'checked',
    }),
    vertical: radioButton({ no: 'gpbox2', label: 'Vertical display', value: 'vertical' }),
  },

  code({ tvarbox1, tvarbox2, gpbox2 }, { dataset }) {
    // A row for each value, so that one summary does for all variables.
    const values = r`
      ${dataset} %>%
        tidyr::pivot_longer(
          c(${tvarbox1}),
          names_to = "TargetVariable",
          values_to = "KivoValue",
          names_transform = forcats::fct_inorder)`;
    return r`
      # Give each value a row of its own, then describe the values of each variable
      ${describeGroups({
        dataset: values,
        by: ['TargetVariable', ...tvarbox2],
        of: 'KivoValue',
        statistics: distribution,
        others: true,
      })} %>%
        ${when(gpbox2 === 'horizontal', 'KivoTurn() %>%')}
        KivoFormat(
          singleTableOutputHeader = "Summaries",
          perTableFooter = ${aboutShape})
    `;
  },

  help: {
    body: `
**Description**

Describes numeric variables by a fixed set of statistics: count, minimum, quartiles, mean, median, variance, standard error
of the mean, skewness and kurtosis. With grouping variables, each group is described apart.

**Usage**

    people %>%
      dplyr::group_by(town) %>%
      dplyr::summarize(count = dplyr::n(), mean = mean(height, na.rm = TRUE))

**Arguments**

- \`group_by\`: the variables that make the groups
- \`summarize\`: the statistics and what they are called

**Value**

A table with a column for each variable and group or, in the vertical display, with a row for each of them.

**Package**

dplyr, tidyr`,
  },
});
