import {
  colorInput,
  defineDialog,
  dstVariable,
  dstVariableList,
  input,
  labelVar,
  optionsVar,
  quoted,
  radioButton,
  rCall,
  rString,
  selectVar,
  srcVariableList,
  when,
} from '../base';

const unlogical = 'String|Numeric|Date|Ordinal|Nominal|Scale';

const sides = (label: string, chosen: string, options = ['none', 'row', 'column', 'both']) =>
  selectVar({ label, options, default: chosen });

export const heatMap = defineDialog({
  id: 'heatMap',
  title: 'HeatMap',
  name: 'HeatMap',
  icon: 'ti-grid-4x4',

  left: { content_var: srcVariableList() },
  right: {
    rowVariables: dstVariable({ label: 'Target variable', filter: unlogical, required: true }),
    columnVariables: dstVariableList({ label: 'Column variables', filter: unlogical, required: true }),
  },
  bottom: {
    Heatmap_options: optionsVar({
      name: 'Advanced',
      content: {
        title: input({ label: 'Title of Heatmap', type: 'character', allow_spaces: true }),
        dendrogram: sides('Dendrogram:', 'row'),
        label1: labelVar({ label: 'Row dendrogram options:' }),
        plotRowYes: radioButton({
          no: 'groupBox1',
          label: 'Reorder dendrogram based on row means',
          value: 'TRUE',
          state: 'checked',
        }),
        plotRowNo: radioButton({
          no: 'groupBox1',
          label: 'No reordering (dendrogram will not be computed)',
          value: 'FALSE',
        }),
        label2: labelVar({ label: 'Column dendrogram options' }),
        plotColumnNo: radioButton({ no: 'groupBox2', label: 'No', value: 'FALSE', state: 'checked' }),
        plotColumnYes: radioButton({
          no: 'groupBox2',
          label: 'Reorder dendrogram based on column means',
          value: 'TRUE',
        }),
        symmetric: radioButton({
          no: 'groupBox2',
          label: 'In the case of symmetric matrix treat columns like rows',
          value: 'Rowv',
          style: 'wide',
        }),
        trace: sides(
          'Options for drawing solid trace line across rows, columns, both rows and columns or none',
          'none',
        ),
        density: sides('Density options:', 'none', ['none', 'histogram', 'density']),
        scale: sides('Values should be centered in row direction, column direction or none', 'none'),
        label3: labelVar({ label: 'Missing values' }),
        Remove: radioButton({
          no: 'missVals',
          label: 'Remove all rows that contain a missing value',
          value: 'TRUE',
          state: 'checked',
        }),
        Keep: radioButton({ no: 'missVals', label: 'Keep rows that contain missing values', value: 'FALSE' }),
        label4: labelVar({ label: 'Place values in the cell' }),
        // The names are crossed, and results remember the choice by them.
        valuesNo: radioButton({ no: 'valsInCell', label: 'Yes', value: 'TRUE', state: 'checked' }),
        valuesYes: radioButton({ no: 'valsInCell', label: 'No', value: 'FALSE' }),
        noteColors: colorInput({
          label: 'Choose a color for cell values (click outside color control to select):',
          value: '#000000',
        }),
      },
    }),
  },

  code: (chosen, { dataset }) =>
    rCall('KivoHeatMap', {
      rowVariable: rString(chosen.rowVariables),
      colVariables: `c(${quoted(chosen.columnVariables)})`,
      main: when(chosen.title, rString(chosen.title)),
      Colv: chosen.groupBox2,
      Rowv: chosen.groupBox1,
      dendrogram: rString(chosen.dendrogram),
      scale: rString(chosen.scale),
      trace: rString(chosen.trace),
      'density.info': rString(chosen.density),
      'na.rm': chosen.missVals,
      noteForCells: chosen.valsInCell,
      notecol: rString(chosen.noteColors),
      dataset: rString(dataset),
    }),

  help: {
    r: 'help(heatmap.2, package=gplots)',
    body: `
**Description**

Draws numbers as colors, the darker the larger, so that patterns in a whole table show at a glance. The
dataset has a row for each thing, one variable that names it, and a variable for each measurement. Trees join
the rows, and the columns, that are alike; the shorter the way between two, the more alike they are.

When the variables have different units, center them by column: the colors then compare each value with the
others of its column.

**Usage**

    KivoHeatMap(rowVariable = "name", colVariables = c("day1", "day2"), dendrogram = "row",
                dataset = "Dataset1")

**Arguments**

- \`rowVariable\`, \`colVariables\`: the variable that names the rows, and those that are drawn
- \`Rowv\`, \`Colv\`: whether rows and columns are put in the order of their trees
- \`dendrogram\`: the trees that are drawn
- \`scale\`: the direction in which values are centered and scaled
- \`trace\`: lines that show each value's distance from the middle of the scale
- \`density.info\`: how often each color occurs, drawn in the color key
- \`na.rm\`: whether rows with missing values are left out
- \`noteForCells\`, \`notecol\`: whether the numbers stand in the cells, and their color

**Package**

gplots

**Help**

For more, run \`help(heatmap.2, package=gplots)\`.`,
  },
});
