/** The dialogs on cross tables. */
import {
  checkbox,
  defineDialog,
  dstVariable,
  dstVariableList,
  labelVar,
  numeric,
  optionsVar,
  srcVariableList,
  ticked,
} from '../base';

const factors = 'Numeric|Ordinal|Nominal';
const answers = {
  filter: factors,
  advice: 'Counts go into Weight. Where they fill several variables, first use Datasets > ReShape > Longer.',
};

interface Chosen {
  row: string[];
  column: string[];
  layer: string[];
  weight: string;
  /** What is ticked, by the arguments of `KivoCrossTable`. */
  wanted: Record<string, boolean>;
}

interface Own {
  id: string;
  name: string;
  icon: string;
  /** The heading and the label of the box that asks for a long table. */
  longTable: [heading: string, label: string];
  write(dataset: string, chosen: Chosen): string;
  usage: string;
}

export const crossTable = ({ id, name, icon, longTable: [heading, label], write, usage }: Own) =>
  defineDialog({
    id,
    title: 'Crosstab',
    name,
    icon,
    splitProcessing: false,

    left: { content_var: srcVariableList({ action: 'move' }) },
    right: {
      row: dstVariableList({ label: 'Row Variable', ...answers, required: true }),
      column: dstVariableList({ label: 'Column Variable', ...answers, required: true }),
      layer: dstVariableList({ label: 'Layer Variable(s)', filter: `${factors}|Scale` }),
      weight: dstVariable({ label: 'Weight (one)', filter: numeric }),
    },
    bottom: {
      barchart_options: optionsVar({
        content: {
          label1: labelVar({ label: 'Statistics', h: 5 }),
          chisq: checkbox({ label: 'Chisq' }),
          mcnemar: checkbox({ label: 'McNemar' }),
          fisher: checkbox({ label: 'Fisher' }),
          label2: labelVar({ label: 'Residuals', h: 5 }),
          unstandardized: checkbox({ label: 'Unstandardized' }),
          standardized: checkbox({ label: 'Standardized' }),
          adjusted: checkbox({ label: 'Adjusted' }),
          label3: labelVar({ label: 'Percentages', h: 5 }),
          rowpercent: checkbox({ label: 'Row' }),
          colpercent: checkbox({ label: 'Column' }),
          label4: labelVar({ label: 'Counts', h: 5 }),
          expected: checkbox({ label: 'Expected' }),
          label5: labelVar({ label: heading, h: 5 }),
          longTbl: checkbox({ label }),
        },
      }),
    },

    code({ row, column, layer, weight, ...boxes }, { dataset }) {
      const wanted = ticked({
        chisq: boxes.chisq,
        mcnemar: boxes.mcnemar,
        fisher: boxes.fisher,
        'prop.r': boxes.rowpercent,
        'prop.c': boxes.colpercent,
        resid: boxes.unstandardized,
        sresid: boxes.standardized,
        asresid: boxes.adjusted,
        expected: boxes.expected,
        long_table: boxes.longTbl,
      });
      return write(dataset, { row, column, layer, weight, wanted });
    },

    help: {
      r: 'help(chisq.test, package=stats)',
      body: `
**Description**

Counts how often the values of two variables come together, and tests whether the variables depend on each other. With
layers, each of their values gets a table of its own.

**Usage**
${usage.replaceAll('\n', '\n    ')}

**Arguments**

- \`x\`, \`y\`: the variables whose values make the rows and the columns; where the data is piped in, its first and second
- \`layers\`: the variables whose values split the table; where the data is piped in, all others
- \`weight\`: a variable that tells how often each row of the dataset counts. Whole numbers are numbers of cases. With
  decimals, they are the weights of a survey, and the tests go by the people who answered. Divide such weights by their
  mean where they are whole numbers
- \`chisq\`: Pearson's chi-squared test and, for two rows and columns, the odds ratio
- \`fisher\`: Fisher's exact test, which is right for small counts, too
- \`mcnemar\`: McNemar's test, for the same question asked twice
- \`expected\`: the counts that would be expected if the variables had nothing to do with each other
- \`prop.r\`, \`prop.c\`: the share of each cell in its row or column, in percent
- \`resid\`, \`sresid\`, \`asresid\`: how far a count is from the expected one: as it is, standardized, or adjusted so that
  values beyond 2 and -2 stand out
- \`long_table\`: gives each cell a row, which keeps the table narrow when the column variable has many values

**Value**

A table for each pair of variables, and one with the tests.

**Package**

Kivora`,
    },
  });
