import {
  checkbox,
  defineDialog,
  dstVariable,
  dstVariableList,
  formulaBuilder,
  labelVar,
  modelName,
  numeric,
  quoted,
  srcVariableList,
} from '../base';
import { showTable, steps } from '../base/results';

const tick = (label: string) => checkbox({ label });

export const RSMFormula = defineDialog({
  id: 'RSMFormula',
  title: 'Design of Experiments analysis with Response Surface Model (Quantitative)',
  name: 'Design Analysis - Response Surface Model',
  icon: 'ti-chart-area-line',

  left: { content_var: srcVariableList({ action: 'copy' }) },
  right: {
    modelname: modelName('ResponseSurfaceModel1', 'Enter Response Surface model name'),
    dependent: dstVariable({ label: 'Response (dependent) variable', filter: numeric, required: true }),
    formula: formulaBuilder({ required: true }),
    label1: labelVar({
      label:
        'You can also enter SO(var1, var2,...) for second-order effects and interactions, or FO(...), TWI(...), PQ(...) in the above formula builder box.',
      h: 6,
    }),
    independent: dstVariableList({
      label: 'Numeric Predictors - insert below the numeric formula variables',
      filter: numeric,
      required: true,
    }),
    generateContourPlotChk: tick('Display Contour(plots)'),
    generateRSMPlotChk: tick('Display Response Surface (plots)'),
    generatePathSteepestAscentChk: tick('Show path of steepest ascent from ridge analysis'),
    checkShapiroNormalityTestChk: tick('Shapiro normality test'),
    normalityPlotsChk: tick('Plot for checking normality'),
  },

  code({ modelname: model, dependent, formula, independent, ...chosen }, { dataset }) {
    const variables = `c(${quoted(independent)})`;
    return steps({
      'Fit the surface': [
        `${model} <- KivoDOESurface(${dependent} ~ ${formula}, data = ${dataset})`,
        showTable(`summary(${model})`, 'Model Summary'),
        `KivoFormat(KivoDOECautions(${model}))`,
      ],
      'Does the model miss something?': [
        showTable(`KivoDOELackOfFit(${model})`, `Analysis of Variance - Response: ${dependent}`),
      ],
      'Where is the surface level, and how does it curve there?': [
        showTable(`KivoDOEStationaryPoint(${model})`, 'Stationary point of response surface'),
        `KivoFormat(KivoDOECanonical(${model}))`,
      ],
      'The surface from above': chosen.generateContourPlotChk
        ? [`KivoDOEContours(${model}, ${variables})`]
        : [],
      'The surface from the side': chosen.generateRSMPlotChk
        ? [`KivoDOEPerspectives(${model}, ${variables})`]
        : [],
      'The way up': chosen.generatePathSteepestAscentChk
        ? [showTable(`KivoDOESteepestAscent(${model})`, 'Path of steepest ascent from ridge analysis')]
        : [],
      'Are the response and the residuals normally distributed?': [
        ...(chosen.checkShapiroNormalityTestChk
          ? [showTable(`shapiro.test(${dataset}$${dependent})`, `Normality check for ${dependent}`)]
          : []),
        ...(chosen.normalityPlotsChk
          ? [`qqnorm(residuals(${model}), main = "Residuals of ${model}")\nqqline(residuals(${model}))`]
          : []),
      ],
    });
  },

  help: {
    title: 'Response Surface Model with a model formula builder',
    r: 'help(KivoDOESurface, package = Kivora)',
    body: `
**Description**

Looks for the values of some factors that give the best response. It fits a surface with a curve to the runs of an
experiment, and finds its peak, its dip or its ridge. Central composite and Box-Behnken designs are made for it.

**The formula**

- \`SO(time, temperature)\`: everything a curved surface has, which is what you usually want
- \`FO()\`: only slopes; \`TWI()\`: the interactions of each two; \`PQ()\`: only squares
- \`Block.ccd + SO(...)\`: with a difference between blocks

Name the numbers in the formula once more in the list below it: the plots show these.

**Results**

- *Analysis of variance*: a small p-value in the row *Lack of fit* says that the surface is more complicated than the model
- *Stationary point*: where the surface is level. It is worth little when it lies far outside the runs
- *Eigenvalues*: all negative means a peak, all positive a dip, both a saddle. A value near zero is a ridge: along its
  direction the response hardly changes
- *Contours* and *surfaces*: for each two factors, with the others at the stationary point. Where a group changes a slope, all
  results are those of one group, which they name
- *Steepest ascent*: the best values at growing distances from the middle, where 1 is as far as the levels of a factor reach.
  Follow it with new runs

**Usage**

    Surface1 <- KivoDOESurface(yield ~ SO(time, temperature), data = plan)
    KivoDOEStationaryPoint(Surface1)
    KivoDOEContours(Surface1, c("time", "temperature"))`,
  },
});
