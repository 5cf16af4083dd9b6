import {
  defineDialog,
  dstVariable,
  dstVariableList,
  handedOver,
  labelVar,
  numeric,
  r,
  radioButton,
  rCall,
  srcVariableList,
} from '../base';
import { aboutShape, describeGroups, min, showTable } from '../base/results';

const statistics = {
  'count_%': 'dplyr::n()',
  'valid_%': 'sum(!is.na(%))',
  'variance_%': 'var(%, na.rm = TRUE)',
  'sd_%': 'sd(%, na.rm = TRUE)',
  'std_err_%': 'Kivora::kivostderr(%)',
  'min_%': min,
  'Quantile_1st_%': 'quantile(%, probs = 0.25, na.rm = TRUE)',
  'mean_%': 'mean(%, na.rm = TRUE)',
  'median_%': 'median(%, na.rm = TRUE)',
  'Quantile_3rd_%': 'quantile(%, probs = 0.75, na.rm = TRUE)',
  'skewness_%': 'KivoSkewness(%, na.rm = TRUE)',
  'kurtosis_%': 'KivoKurtosis(%, na.rm = TRUE)',
};

export const leveneTest = defineDialog({
  id: 'leveneTest',
  title: "Levene's Test",
  name: "Levene's Test",
  icon: 'ti-letter-l',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    tvarbox1: dstVariable({ label: 'Response Variable (one)', filter: numeric, required: true }),
    tvarbox3: dstVariableList({
      label: 'Factor Variable',
      filter: 'String|Numeric|Date|Logical|Ordinal|Nominal',
      required: true,
    }),
    label1: labelVar({ label: 'Center', h: 5 }),
    median: radioButton({ no: 'gpbox1', label: 'Median', value: 'median', state: 'checked' }),
    mean: radioButton({ no: 'gpbox1', label: 'Mean', value: 'mean' }),
  },

  code: ({ tvarbox1, tvarbox3, gpbox1 }, { dataset }) => r`
    ${showTable(describeGroups({ dataset, by: tvarbox3, of: tvarbox1, statistics }), 'Summary Statistics', aboutShape)}

    ${showTable(
      rCall('car::leveneTest', `${tvarbox1} ~ interaction(${tvarbox3.join(', ')})`, {
        data: dataset,
        center: handedOver(gpbox1),
      }),
      `Levene's test for homogeneity of variances center = ${gpbox1}`,
    )}
  `,

  help: {
    r: "help(leveneTest, package='car')",
    body: `
**Description**

Tests whether a variable varies as much in each group. Many comparisons of means count on this. With several factors, each
combination of their levels is a group.

**Usage**

    car::leveneTest(weight ~ interaction(sex, town), data = people, center = stats::median)

**Arguments**

- \`formula\`, \`data\`: the variable and, behind the \`~\`, what makes the groups
- \`center\`: from where the distance of each value is taken. The median suits skewed values (this is also called the
  Brown-Forsythe test); the mean gives the test in its first form

**Value**

The degrees of freedom, the F statistic and the p-value. A small p-value says that the groups vary differently.

**Package**

car

**Help**

For more, run \`help(leveneTest, package = "car")\`.`,
  },
});
