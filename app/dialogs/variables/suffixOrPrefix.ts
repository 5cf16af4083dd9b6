import { radioButton } from '../base';
import { affix } from './affix';

/** What is added to the names of new variables, and on which side. */
export const suffixOrPrefix = (label: string) => ({
  suffix: radioButton({ no: 'rdgrp1', label: 'Suffix', value: 'Suffix', state: 'checked' }),
  prefix: radioButton({ no: 'rdgrp1', label: 'Prefix', value: 'Prefix' }),
  txt1: affix('either', label),
});
