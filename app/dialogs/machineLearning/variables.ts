/** The variables that a model learns from. */
import { dstVariable, dstVariableList, numeric } from '../base';

export const dependentVariable = (filter: string, label = 'Dependent variable') =>
  dstVariable({ label, filter, required: true });

export const independentVariables = (filter: string, label = 'Independent variable(s)') =>
  dstVariableList({ label, filter, required: true });

/** For methods that compute with numbers: a variable of another kind has to be dummy coded first. */
export const numbersOnly = `${numeric}|Logical`;
