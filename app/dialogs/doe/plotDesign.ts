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

Shows which levels of the chosen factors meet in the runs of a design. Each area of the picture is a combination of levels,
as large as the number of its runs: in a balanced design all are equal, and what is missing never comes together.

Factors that are numbers, as in designs for response surfaces, are shown as points, for each two of them.`,
  },
});
