import {
  advancedSlider,
  anyVariable,
  checkbox,
  colorInput,
  comboBox,
  comboBoxWithChilderen,
  computeBuilder,
  defineDialog,
  dstVariable,
  dstVariableList,
  fileOpenControl,
  formulaBuilder,
  input,
  inputSpinner,
  labelVar,
  numeric,
  optionsVar,
  preVar,
  r,
  radioButton,
  repMeasuresCTRL,
  rName,
  rString,
  selectVar,
  sliderVariable,
  srcVariableList,
  switchCase,
  tabsView,
  wrapControl,
} from '../base';

/** A catalogue: every control once, and what the dialog's code gets from it. */
export const allControls = defineDialog({
  id: 'allControls',
  title: 'All Controls',
  name: 'All Controls',
  icon: 'ti-layout-grid',

  head: {
    preVar: preVar({ label: 'preVar: keeps its\nlines' }),
    repMeasuresCTRL: repMeasuresCTRL({ required: true }),
  },
  left: { srcVariableList: srcVariableList({ action: 'move' }) },
  right: {
    dstVariable: dstVariable({
      label: 'dstVariable: numbers only; fills the next control',
      filter: numeric,
      onselect_r: { comboBox: (name, dataset) => `unique(${dataset}$${rName(name)})` },
    }),
    comboBox: comboBox({ label: 'comboBox, filled by R' }),
    dstVariableList: dstVariableList({
      label: 'dstVariableList: at most two',
      filter: anyVariable,
      max_values: 2,
    }),
    wrapControl: wrapControl({
      label: 'wrapControl',
      upperdesc: 'Function for the variables that come next',
      options: [
        { name: 'mean', wrapped: 'mean(%, na.rm = TRUE)' },
        { name: 'sd', wrapped: 'sd(%, na.rm = TRUE)' },
      ],
      counts: true,
    }),
    formulaBuilder: formulaBuilder({}),
    computeBuilder: computeBuilder({ label: 'computeBuilder' }),
    switchCase: switchCase({ label: 'switchCase' }),
  },
  bottom: {
    tabsView: tabsView({
      first: {
        label: 'tabsView',
        content: {
          labelVar: labelVar({ label: 'radioButton', h: 5 }),
          one: radioButton({ no: 'radioButton', label: 'one', value: '1', state: 'checked' }),
          two: radioButton({ no: 'radioButton', label: 'two', value: '2', dependant_objects: ['input'] }),
          input: input({ label: 'input: follows "two"', allow_spaces: true }),
        },
      },
      second: {
        label: 'Second tab',
        content: { fileOpenControl: fileOpenControl({ label: 'fileOpenControl' }) },
      },
    }),
    optionsVar: optionsVar({
      name: 'optionsVar',
      content: {
        checkbox: checkbox({ label: 'checkbox' }),
        colorInput: colorInput({ label: 'colorInput', value: '#BEBEBE' }),
        several: comboBox({ label: 'comboBox, multiple', options: ['a', 'b', 'c'], multiple: true }),
        selectVar: selectVar({ label: 'selectVar', options: ['III', 'II', 'I'], default: 'III' }),
        advancedSlider: advancedSlider({ label: 'advancedSlider', min: 0, max: 1, step: 0.05, value: 0.95 }),
        sliderVariable: sliderVariable({ label: 'sliderVariable', min: 0, max: 1, step: 0.1, value: 1 }),
        inputSpinner: inputSpinner({ label: 'inputSpinner', min: 0, max: 15, value: 2 }),
        comboBoxWithChilderen: comboBoxWithChilderen({
          label: 'comboBoxWithChilderen',
          nochild: 'child',
          options: [
            { name: 'fruit', value: ['apple', 'pear'] },
            { name: 'nut', value: ['hazel', 'wal'] },
          ],
        }),
      },
    }),
  },

  code: (values) => r`cat(${rString(JSON.stringify(values, null, 1))})`,
});
