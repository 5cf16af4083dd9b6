import { checkbox, columnsOf, defineDialog, rCall, srcVariableList, ticked } from '../base';
import { showTable } from '../base/results';
import { confidenceLevel, raters } from './raters';

export const intraClassCorrelationCoefficients = defineDialog({
  id: 'intraClassCorrelationCoefficients',
  title: 'Intraclass Correlation Coefficients',
  name: 'Intraclass Correlation Coefficients',
  icon: 'ti-users-group',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    ratervars: raters(),
    cilevel: confidenceLevel,
    modeldetails: checkbox({ label: 'Model Details' }),
  },

  code: ({ ratervars, cilevel, modeldetails }, { dataset }) =>
    showTable(
      rCall('KivoIntraclass', columnsOf(dataset, ratervars), {
        'conf.level': cilevel,
        ...ticked({ details: modeldetails }),
      }),
    ),

  help: {
    r: 'help(ICC, package=psych)',
    body: `
**Description**

Tells how well several raters agree who give the same things numbers: the share of the variation that comes from the things
themselves. 1 stands for perfect agreement.

There are three designs, each for a single rater and, with a k, for the mean of all k raters:

- ICC1: each thing was rated by other people.
- ICC2: all things were rated by the same people, who stand for many others.
- ICC3: all things were rated by the same people, and only these count. A rater who is always stricter than the others does no
  harm here.

Missing ratings are allowed: the estimates then come from a mixed model. \`KivoIntraclass()\` sees to that; beside it, it
gives what \`ICC()\` finds.

**Usage**

    psych::ICC(people[c("first", "second", "third")], alpha = 0.05)

**Arguments**

- \`x\`: the ratings, with a numeric column for each rater
- \`alpha\`: 1 minus the level of the confidence intervals

**Package**

psych

**Help**

For more, run \`help(ICC, package = psych)\`.`,
  },
});
