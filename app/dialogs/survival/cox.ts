/** What the two dialogs for Cox models have in common. */
import {
  type Context,
  checkbox,
  columnsOf,
  comboBox,
  compareLevels,
  dstVariable,
  modelName,
  numeric,
  optionsVar,
  r,
  rCall,
  refineModel,
  rString,
  when,
  withUsedLevels,
} from '../base';
import type { ValuesOf } from '../base/define';
import { getFixedEffectsandCovariates, measuresOf } from '../base/formulaTerms';
import { showTable, steps, tallPicture } from '../base/results';
import { howCoded } from './kaplanMeier';
import { expression } from './plotOptions';

export const modelAndOutcome = (label: string) => ({
  modelname: modelName('CoxRegModel1', label),
  timevar: dstVariable({ label: 'Time to event or censor', filter: numeric, required: true }),
  eventvar: dstVariable({ label: 'Events (1 = event 1, 0 = censor)', filter: numeric, required: true }),
});

export const weights = { weightvar: dstVariable({ label: 'Weights (optional)', filter: numeric }) };

export const coxOptions = {
  options: optionsVar({
    content: {
      tiemethod: comboBox({
        label: 'Tied Time Method',
        options: ['efron', 'breslow', 'exact'],
        default: 'efron',
      }),
      forestplotbox: checkbox({ label: 'Forest Plot' }),
      diagnosticsbox: checkbox({ label: 'Model Diagnostics' }),
      martscalebox: expression('Null Model Martingale Residual Axis Minimum Value (-Inf to 1):', '-1'),
      devbox: checkbox({ label: 'Analysis of Deviance (Type II)' }),
      devtype: comboBox({ label: 'Test Statistic', options: ['Wald', 'LR'], default: 'Wald' }),
    },
  }),
};

type Chosen = ValuesOf<ReturnType<typeof modelAndOutcome> & typeof weights & typeof coxOptions>;

/** R text that fits a Cox model and tells all about it. */
export function fitCoxModel(chosen: Chosen, terms: string, context: Context): string {
  const { dataset, columns } = context;
  const { modelname: model, timevar, eventvar } = chosen;
  const outcome = `Surv(${timevar}, ${eventvar})`;
  const { covariates } = getFixedEffectsandCovariates(terms, measuresOf(columns));
  const straight = r`
    local({
      complete <- na.omit(${columnsOf(dataset, [timevar, eventvar, ...covariates])})
      numbers <- coxph(${outcome} ~ ${covariates.join(' + ')}, data = complete)
      ggcoxfunctional(numbers, data = complete, ylim = c(${chosen.martscalebox || 'NA'}, 1))
    })`;

  const results = steps({
    ...howCoded(dataset, timevar, eventvar),
    ...compareLevels(terms, context),
    'Fit the model': [
      `${model} <- ${rCall('coxph', `${outcome} ~ ${terms}`, {
        data: withUsedLevels(context),
        ties: rString(chosen.tiemethod),
        weights: chosen.weightvar,
        'na.action': 'na.exclude',
      })}`,
    ],
    ...refineModel(model),
    'Its tests, coefficients and hazard ratios': [
      showTable(`KivoCoxFit(${model})`, `Cox Model Summary for Surv(${timevar},${eventvar})`),
      showTable(`broom::tidy(${model}, conf.int = TRUE)`, 'Parameter Estimates', `KivoEndlessNote(${model})`),
      showTable(
        `broom::tidy(${model}, exponentiate = TRUE, conf.int = TRUE)`,
        'Hazard Ratios (HR) and 95% Confidence Intervals',
        rString('The standard error is that of the logarithm.'),
      ),
    ],
    'How much does each term explain?': chosen.devbox
      ? [
          showTable(
            rCall('car::Anova', model, { type: 2, 'test.statistic': rString(chosen.devtype) }),
            'Analysis of Deviance (Type II)',
            when(chosen.devtype === 'Wald', `KivoEndlessNote(${model})`),
          ),
        ]
      : [],
    'Do the hazard ratios stay the same over time?': chosen.diagnosticsbox
      ? [
          r`
            local({
              proportional <- KivoCoxZph(${model})
              KivoFormat(proportional$table, singleTableOutputHeader = "Proportional Hazards Tests")
              plot(proportional, hr = TRUE)
            })`,
        ]
      : [],
    'Do the numbers work in a straight line?': chosen.diagnosticsbox && covariates.length ? [straight] : [],
    'Are there rows that the model does not suit?': chosen.diagnosticsbox
      ? [
          // A single variable with two levels makes two predictions, and no curve goes through these.
          // Its band is narrow where there are many rows, and would take half a minute.
          rCall('ggcoxdiagnostics', model, {
            sline: `dplyr::n_distinct(predict(${model})) > 9`,
            'sline.se': `${model}$n <= 5000`,
          }),
        ]
      : [],
    'Draw the hazard ratios': chosen.forestplotbox
      ? [tallPicture(`max(6, length(coef(${model})) / 4)`, `KivoForestPlot(${model})`)]
      : [],
  });
  return r`
    require(survival)
    ${when(chosen.diagnosticsbox, 'require(survminer)')}

    ${results}
  `;
}

export const coxHelp = (terms: string) => r`
**Description**

Explains how soon an event happens by ${terms}. The model says by what factor each of them changes the
hazard, which is the chance that the event happens next; it needs no idea of how the hazard itself goes up and down over
time. Rows may be censored: they were watched for some time, and nothing had happened by then.

The fitted model keeps its name in the R session, where the dialogs of Model Evaluation find it.

To try it, load the dataset \`lung\` of the package survival and compute \`event = status - 1\`; \`time\` is the time, and
\`age\`, \`sex\` and \`ph.ecog\` may explain it.

- **Time to event or censor**: how long each row was watched, until its event or until it was last seen
- **Events**: 1 where the event has happened, 0 for censored rows
- **Weights**: how much each row counts

**Results**

- How well the model fits. The concordance is the share of pairs in which the row with the higher hazard had the event first:
  0.5 is chance, 1 is perfect
- The coefficients, and the hazard ratios that follow from them. A ratio of 2 doubles the hazard; an interval that holds 1
  leaves open whether there is an effect

**Options**

- **Tied Time Method**: what to do with events at the same time. Efron's method suits nearly always
- **Forest Plot**: draws the hazard ratios with their intervals, and tells how many rows stand behind each
- **Model Diagnostics**: tests whether the hazard ratios stay the same over time, which the model needs: a small p-value
  says that they do not. Then plots show how each ratio changes, whether the numbers among the variables work in a straight
  line, and the residuals. Lower the axis minimum when residuals fall outside the second plot
- **Analysis of Deviance (Type II)**: tests each term as a whole, such as all levels of a factor

**Packages**

survival, survminer, broom, car`;
