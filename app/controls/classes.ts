/** The controls that a dialog is made of. */
export { computeBuilder } from './builders/computeBuilder';
export { formulaBuilder } from './builders/formulaBuilder';
export { switchCase } from './builders/switchCase';
export { colorInput } from './colorInput';
export { comboBox, selectVar } from './dropDowns';
export { fileOpenControl, fileSaveControl } from './files';
export { labelVar, markdownVar, preVar } from './labels';
export { dstVariable, dstVariableList } from './lists/destinationLists';
export { srcDataSetList, srcVariableList } from './lists/sourceLists';
export { wrapControl } from './lists/wrapControl';
export { inputSpinner } from './numberBox';
export { optionsVar } from './optionsVar';
export { comboBoxWithChilderen } from './parentComboBox';
export { repMeasuresCTRL } from './repMeasures';
export { advancedSlider, sliderVariable } from './sliders';
export { tabsView } from './tabsView';
export { input } from './textBox';
export { checkbox, radioButton } from './ticks';
