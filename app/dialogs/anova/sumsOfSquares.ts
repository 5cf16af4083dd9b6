import { rString } from '../base';

/** R text of the analysis of variance of a fitted model, with sums of squares of type I, II or III. */
export const anovaTable = (model: string, type = 'II') =>
  type === 'I' ? `anova(${model})` : `KivoAnova(${model}, type = ${rString(type)})`;

export const aboutTypeII = rString('Sums of squares of type II: each term is tested after the others.');
