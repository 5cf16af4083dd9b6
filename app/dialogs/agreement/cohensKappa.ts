import {
  checkbox,
  columnsOf,
  defineDialog,
  dstVariable,
  labelVar,
  r,
  radioButton,
  rCall,
  rString,
  srcVariableList,
} from '../base';
import { showTable, steps } from '../base/results';
import { confidenceLevel, ratings } from './raters';

export const cohensKappa = defineDialog({
  id: 'cohensKappa',
  title: "Cohen's Kappa",
  name: "Cohen's Kappa",
  icon: 'ti-circle-number-2',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    obs1var: dstVariable({ label: 'Observer 1:', filter: ratings, required: true }),
    obs2var: dstVariable({ label: 'Observer 2:', filter: ratings, required: true }),
    cilevel: confidenceLevel,
    label1: labelVar({ label: 'Category Weights', h: 6 }),
    equal: radioButton({
      no: 'weight',
      label: 'Cicchetti-Allison (equal-spacing)',
      value: 'Equal-Spacing',
      state: 'checked',
    }),
    quadratic: radioButton({
      no: 'weight',
      label: 'Fleiss-Cohen (quadratic)',
      value: 'Fleiss-Cohen',
    }),
    agreeplot: checkbox({ label: 'Agreement plot and Bangdiwala statistics' }),
  },

  code({ obs1var, obs2var, cilevel, weight, agreeplot }, { dataset }) {
    const observers = columnsOf(dataset, [obs1var, obs2var]);
    return steps({
      'How often did both choose each pair of categories?': [
        r`
          ${dataset} %>%
            dplyr::select(${[obs1var, obs2var]}) %>%
            KivoCrossTable(prop.r = TRUE, prop.c = TRUE, prop.t = TRUE) %>%
            KivoFormat()`,
      ],
      'How much more do they agree than by chance?': [
        showTable(
          rCall('KivoKappa', observers, { weights: rString(weight), 'conf.level': cilevel }),
          `Kappa Statistics and CIs (${cilevel} level): ${obs1var} vs ${obs2var}`,
          rString(
            'Note: Kappa will only be correct for square tables when each observer uses the same categories.',
          ),
        ),
      ],
      'The darker a rectangle, the better they agree': agreeplot
        ? [showTable(rCall('KivoAgreementPlot', observers), 'Bangdiwala Statistics')]
        : [],
    });
  },

  help: {
    r: 'help(Kappa, package=vcd)',
    body: `
**Description**

Tells how well two observers agree who sort the same cases into categories. Kappa is 1 when they always agree, 0 when they
agree no more often than by chance, and below 0 when they agree less. Both must use the same categories.

**Usage**

    vcd::Kappa(table(people$first, people$second), weights = "Equal-Spacing")

**Arguments**

- \`x\`: the table of both observers' ratings
- \`weights\`: how much it counts when they nearly agree, for ordered categories: "Equal-Spacing" takes the distance of the two
  categories, "Fleiss-Cohen" its square, which is milder with neighbours. The unweighted kappa takes all differences alike.

**Value**

Kappa with its standard error and confidence limits. On request, a plot in which squares filled to their corners stand for
perfect agreement, and Bangdiwala's statistics, the filled share of the squares.

**Package**

vcd

**Help**

For more, run \`help(Kappa, package = vcd)\`.`,
  },
});
