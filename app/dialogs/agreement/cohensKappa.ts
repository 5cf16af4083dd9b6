import {
  type Context,
  checkbox,
  columnsOf,
  defineDialog,
  dstVariable,
  labelVar,
  levelsOf,
  r,
  radioButton,
  rCall,
  rString,
  srcVariableList,
} from '../base';
import { steps } from '../base/results';
import { confidenceLevel, ratings } from './raters';

/** R text of a plot whose axes have room for the names of the categories, and for their titles beyond these. */
function agreementPlot(first: string, second: string, columns: Context['columns']) {
  const letters = [first, second].flatMap((name) => levelsOf(name, columns).map(({ length }) => length));
  const longest = Math.min(30, Math.max(2, ...letters));
  const [below, beside] = [Math.ceil(longest / 5), Math.ceil(longest / 2)];
  return rCall('vcd::agreementplot', 'counts', {
    main: '"Agreement Plot"',
    xlab: rString('\n'.repeat(below) + second),
    ylab: rString(first + '\n'.repeat(beside)),
    xlab_rot: '30',
    xlab_just: '"right"',
    ylab_rot: '0',
    ylab_just: '"right"',
    xscale: 'FALSE',
    yscale: 'FALSE',
    margins: `c(${below + 3}, ${beside + 2}, 4, 2)`,
  });
}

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

  code({ obs1var, obs2var, cilevel, weight, agreeplot }, { dataset, columns }) {
    const title = `Kappa Statistics and CIs (${cilevel} level): ${obs1var} vs ${obs2var}`;
    const paragraphs = steps({
      '': [
        r`
          counts <- KivoRatingTable(${columnsOf(dataset, [obs1var, obs2var])})
          kappa <- vcd::Kappa(counts, weights = ${rString(weight)})
          results <- cbind(rbind(kappa$Unweighted, kappa$Weighted), confint(kappa, level = ${cilevel}))
          colnames(results) <- c("Kappa", "Std Err", "Lower", "Upper")
          rownames(results) <- c("Unweighted", ${rString(`Weighted (${weight})`)})
          KivoFormat(
            results,
            singleTableOutputHeader = ${rString(title)},
            perTableFooter = c(
              "Note: Kappa will only be correct for square tables when each observer uses the same categories.",
              KivoOrderNote(counts)))`,
      ],
      'The darker a rectangle, the better they agree': agreeplot
        ? [
            `statistics <- ${agreementPlot(obs1var, obs2var, columns)}`,
            'KivoFormat(unlist(statistics), singleTableOutputHeader = "Bangdiwala Statistics")',
          ]
        : [],
    });
    return r`
      # How often did both choose each pair of categories?
      ${dataset} %>%
        dplyr::select(${[obs1var, obs2var]}) %>%
        KivoCrossTable(prop.r = TRUE, prop.c = TRUE, prop.t = TRUE) %>%
        KivoFormat()

      # How much more do they agree than by chance?
      local({
        ${paragraphs}
      })
    `;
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
