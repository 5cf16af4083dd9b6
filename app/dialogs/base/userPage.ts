/** What a dialog in a file of its own finds in the page. */
export * from '../../controls/library';
export {
  getActiveDataset,
  getAllDatasets,
  variablesOf as getActiveVariables,
} from '../../window/datasets/active';
export { newCommandGroup } from '../../window/output/groups';
export { baseModal } from './baseModal';
export { labelHelp, labelHelpSixSigma } from './helpLinks';
export { removenewline } from './tidy';
export * from './userHelpers';
