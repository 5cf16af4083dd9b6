import { defineDialog, formulaBuilder, srcVariableList } from '../base';
import { coxHelp, coxOptions, fitCoxModel, modelAndOutcome, weights } from './cox';
import { sampleNote } from './plotOptions';

export const CoxWithFormula = defineDialog({
  id: 'CoxWithFormula',
  title: 'Cox, Advanced',
  name: 'Cox, Advanced',
  icon: 'ti-math-function',

  head: { label1: sampleNote },
  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    ...modelAndOutcome('Enter model name'),
    modelterms: formulaBuilder({ required: true }),
    ...weights,
  },
  bottom: coxOptions,

  code: ({ modelterms, ...chosen }, context) => fitCoxModel(chosen, modelterms, context),

  help: {
    r: "help(coxph, package = 'survival')",
    body: coxHelp('the terms of a formula, interactions and curves among them'),
  },
});
