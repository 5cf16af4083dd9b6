/** Which levels of factors get a count of their own. */
import { checkbox, inputSpinner, labelVar } from '../base';

/** Ticked while only the most frequent levels count; `number` names the control that says how many. */
export const onlyFrequent = (number: string) =>
  checkbox({
    label: 'Show counts for only top N factor levels',
    state: 'checked',
    dependant_objects: [number],
  });

export const allLevelsNote = labelVar({
  label:
    'Note: When the checkbox is un-checked counts for ALL levels will be displayed. This may take a considerable amount of time if you have many factor levels',
  h: 6,
});

export const frequentLevels = inputSpinner({
  label: 'Enter a value for N',
  min: 1,
  max: 9999999,
  whole: true,
  value: 30,
});

/** How many levels count apart, as R takes it: 0 stands for all of them. */
export const countedApart = (onlyFrequent: boolean, number: string) => (onlyFrequent ? number : '0');

export const levelCounts = {
  ChkboxShowOnlyTopFewFactors: onlyFrequent('txtNumTopFactorsToShow'),
  txtNumTopFactorsToShow: frequentLevels,
  label3: allLevelsNote,
};
