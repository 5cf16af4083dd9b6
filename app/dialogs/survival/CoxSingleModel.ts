import { defineDialog, dstVariableList, srcVariableList, withoutDates } from '../base';
import { coxHelp, coxOptions, fitCoxModel, modelAndOutcome, weights } from './cox';
import { sampleNote } from './plotOptions';

export const CoxSingleModel = defineDialog({
  id: 'CoxSingleModel',
  title: 'Cox, Basic',
  name: 'Cox, Basic',
  icon: 'ti-heart-rate-monitor',

  head: { label1: sampleNote },
  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    ...modelAndOutcome('Enter Model Name'),
    destvars: dstVariableList({
      label: 'Independent Variables',
      filter: withoutDates,
      required: true,
    }),
    ...weights,
  },
  bottom: coxOptions,

  code: ({ destvars, ...chosen }, context) => fitCoxModel(chosen, destvars.join(' + '), context),

  help: { r: "help(coxph, package = 'survival')", body: coxHelp('other variables') },
});
