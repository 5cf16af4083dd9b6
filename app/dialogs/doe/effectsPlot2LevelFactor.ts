import {
  checkbox,
  defineDialog,
  dstVariable,
  inputSpinner,
  numeric,
  r,
  rCall,
  rString,
  srcVariableList,
} from '../base';

export const effectsPlot2LevelFactor = defineDialog({
  id: 'effectsPlot2LevelFactor',
  title: 'Daniel Plot - Effects Normal (or Half) Plot for 2 Level Factor',
  name: 'Half Normal Plot for 2 Level',
  icon: 'ti-chart-dots',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    respVar: dstVariable({ label: 'Response variable(select one)', filter: numeric, required: true }),
    halfChk: checkbox({ label: 'Half normal plot', state: 'checked' }),
    codeChk: checkbox({
      label: 'Label effects with codes instead of names',
      state: 'checked',
    }),
    alpha: inputSpinner({
      label: 'Enter significance level for labelling',
      value: 0.5,
      min: 0,
      max: 1,
      step: 0.1,
    }),
    autolabChk: checkbox({ label: 'Label significant effects only', state: 'checked' }),
  },

  code: ({ respVar, halfChk, codeChk, alpha, autolabChk }, { dataset, plotTheme }) => r`
    ${rCall('KivoDOEDanielPlot', dataset, {
      response: rString(respVar),
      code: codeChk,
      autolab: autolabChk,
      alpha,
      half: halfChk,
    })} +
      ${plotTheme}`,

  help: {
    r: 'help(KivoDOEDanielPlot, package = Kivora)',
    body: `
**Description**

Shows which effects matter in a design whose factors have two levels. An effect is how much the response changes from the
low to the high level. Effects that are only chance lie on a line through zero; those that matter lie far off to the side.

The half-normal plot looks at their size only, the normal plot also at their direction.

**Options**

- *Codes*: A, B, AB in place of the factors' names
- *Significance level*: effects that are significant at this level, by Lenth's method, are filled and labelled. A high level
  such as 0.5 labels generously`,
  },
});
