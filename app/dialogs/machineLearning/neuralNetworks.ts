/** What the dialogs share that train neural networks. */
import { dstVariableList, input, inputSpinner, labelVar } from '../base';

export const preparation = () =>
  labelVar({
    label:
      'PLEASE DUMMY CODE FACTOR VARIABLES, SEE VARIABLES > COMPUTE > DUMMY CODE (KEEP ALL LEVELS A.K.A 1 HOT ENCODING). SCALE AND CENTER NUMERIC VARIABLES, SEE VARIABLES > STANDARDIZE',
  });

/** Several of them make a network with several outputs. */
export const dependentVariables = (filter: string) =>
  dstVariableList({ label: 'Dependent variable', filter, required: true });

export const size = (label: string, min: number, step: number, value: number, max = 100000000000) =>
  inputSpinner({ label, min, max, step, value, required: true });

export const hiddenLayers = () => ({
  label2: labelVar({ label: 'No of hidden layers and the neurons per hidden layer', h: 6 }),
  layers: input({
    label:
      'Specify the number of neurons in each layer, for example: 1. For 5 neurons in 1 layer, enter 5. 2. For 5 neurons in layer 1, 6 neurons in layer 2, 7 neurons in layer 3, enter 5,6,7',
    required: true,
    allow_spaces: true,
    value: '5',
  }),
});
