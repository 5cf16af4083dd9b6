import { anyVariable, defineDialog, dstVariableList, quoted, srcVariableList } from '../base';

export const plotDesign = defineDialog({
  id: 'plotDesign',
  title: 'Plot Design (General)',
  name: 'Plot Design (General)',
  icon: 'ti-chart-treemap',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    subsetvars: dstVariableList({ label: 'Select variables', filter: anyVariable, required: true }),
  },

  code: ({ subsetvars }, { dataset }) => `KivoDOEPlot(${dataset}, select = c(${quoted(subsetvars)}))`,

  help: {
    r: 'help(KivoDOEPlot, package = Kivora)',
    body: `
**Description**

Shows which levels of the chosen factors meet in the runs of a design, and in how many: in a balanced design all numbers are
equal. What is missing never comes together. The first two factors make the axes, and the levels of others a chart each.

Factors that are numbers, as in designs for response surfaces, are shown as points, for each two of them.`,
  },
});
