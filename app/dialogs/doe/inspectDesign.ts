import { CannotRun, checkbox, defineDialog, r } from '../base';
import { steps } from '../base/results';

const choice = (label: string) => checkbox({ label });

export const inspectDesign = defineDialog({
  id: 'inspectDesign',
  title: 'Inspect Design',
  name: 'Inspect design',
  icon: 'ti-list-search',
  description:
    "Shows the factors, runs and responses of a design, how it was made, and which effects it can't tell apart.",
  datasetRequired: false,
  splitProcessing: false,

  page: {
    responseVariablesChk: choice('Show design type and response variables'),
    printDesign: checkbox({ label: 'Print Design', dependant_objects: ['printDesignWithRunOrderChk'] }),
    printDesignWithRunOrderChk: choice('Print Design with Run Order'),
    summarizeBrief: choice('Summarize (brief)'),
    summarizeDetails: choice('Summarize (detail)'),
    designinfo: choice('Advanced option - Details of the design object with design.info()'),
  },

  code(chosen, { dataset }) {
    const shown = steps({
      'Its type and its responses': chosen.responseVariablesChk
        ? [
            r`
              KivoFormat(KivoDOEType(${dataset}))
              KivoFormat(paste("Response variable(s):", toString(KivoDOEResponseNames(${dataset}))))`,
          ]
        : [],
      'The factors, and the runs': chosen.printDesign
        ? [
            r`
              KivoFormat(KivoDOEFactorLevels(${dataset}), "Factors Used to Create the Design")
              KivoFormat(KivoDOERuns(${dataset}, run.order = ${chosen.printDesignWithRunOrderChk}), KivoDOEType(${dataset}))`,
          ]
        : [],
      'How it was made, and what it can tell apart': [
        ...(chosen.summarizeBrief ? [`KivoFormat(KivoDOESummary(${dataset}))`] : []),
        ...(chosen.summarizeDetails ? [`KivoFormat(KivoDOESummary(${dataset}, brief = FALSE))`] : []),
      ],
      'All that is known of it': chosen.designinfo ? [`attr(${dataset}, "design.info")`] : [],
    });
    if (!shown) throw new CannotRun('Inspect Design', 'Tick what you want to see.');
    return shown;
  },
});
