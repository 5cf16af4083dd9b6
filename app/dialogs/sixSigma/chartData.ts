/** Where the samples of a chart come from: one variable that has to be grouped, or variables that already are. */
import {
  CannotRun,
  type Context,
  checkbox,
  columnsOf,
  dstVariable,
  dstVariableList,
  input,
  labelVar,
  type Made,
  numeric,
  r,
  radioButton,
  rString,
  when,
  withoutDates,
} from '../base';

/** Numbers of rows as people type them: 1:25 or 1,4,5,7:12. `several` refuses a single one. */
export const rowNumbers = (label: string, several = false) =>
  input({ label, allow_spaces: true, ...(several && { type: 'character' }) });

const heading =
  'Two options - either select a variable to chart (and a grouping variable as needed) or select the variables in dataset to chart if already grouped';

export const variableToGroup = ({
  option = 'Option 1: Select a variable from the dataset that needs to be grouped',
  variable = 'Variable (observed data) to chart',
  grouping = 'Grouping Variable',
} = {}) => ({
  label2: labelVar({ label: heading }),
  selectVariableRad: radioButton({ no: 'gpbox1', label: option, value: 'variable', state: 'checked' }),
  variableSelcted: dstVariable({ label: variable, filter: numeric }),
  groupingVariable: dstVariable({ label: grouping, filter: withoutDates }),
});

export const groupedVariables = (
  option = 'Option 2: Select the variables from the Dataset if already grouped',
) => ({
  displayGroupsChk: checkbox({ label: 'Display the groupings on the dataset UI grid' }),
  selectDatasetRad: radioButton({ no: 'gpbox1', label: option, value: 'dataset' }),
  variablelistSelcted: dstVariableList({
    label: 'Select one or more grouped variables (observed data) to chart',
    filter: numeric,
  }),
});

interface Chosen {
  gpbox1: string;
  variableSelcted: string;
  groupingVariable: string;
  displayGroupsChk: boolean;
  variablelistSelcted: string[];
  /** Rows of the dataset that are left out. */
  variableControlLimits?: string;
}

/** Samples to chart. */
export interface Samples {
  name: string;
  /** R text that gives them, one in each row. */
  samples: string;
  /** What has to run before. */
  code?: string;
}

const working = 'KivoSamples';

/** R text that removes the objects which drew the charts, and not the datasets they came from. */
export function removeWorking({ samples }: Samples, chart: string) {
  const objects = [when(samples === working, working), chart].filter(Boolean);
  return when(objects.length, `rm(${objects.join(', ')})`);
}

export const paragraphs = (...texts: (string | undefined)[]) => texts.filter(Boolean).join('\n\n');

const datasetOfSamples = ({ variableSelcted, variableControlLimits }: Chosen) =>
  variableSelcted + (variableControlLimits?.trim() ? 'ControlLimit' : 'Gpd');

/** The dataset that shows the samples, for a dialog's `makes`. */
export const shownSamples = (chosen: Chosen): Made => ({
  datasets: chosen.gpbox1 === 'variable' && chosen.displayGroupsChk ? [datasetOfSamples(chosen)] : [],
});

export function chartSamples(chosen: Chosen, { dataset, columns: all }: Context): Samples {
  const { variableSelcted: variable, groupingVariable, variablelistSelcted: columns } = chosen;
  if (chosen.gpbox1 === 'dataset') {
    // x1, x2 and x3 are values of a sample; beside others there may be its number, or the hour.
    const kinds = new Set(all.map(({ Name }) => Name[0]?.replace(/\d+$/, '')));
    if (!columns.length && kinds.size > 1)
      throw new CannotRun('Nothing to chart', 'Choose the variables that hold the values of the samples.');
    if (!columns.length) return { name: dataset, samples: dataset };
    const code = `${working} <- ${columnsOf(dataset, columns)}`;
    return { name: dataset, samples: working, code };
  }
  if (!variable || !groupingVariable)
    throw new CannotRun(
      'Nothing to chart',
      'Choose a variable to chart and its grouping variable. For variables that are already grouped, choose option 2.',
    );
  const discarded = chosen.variableControlLimits?.trim();
  const source = discarded ? `${dataset}[-c(${discarded}), ]` : dataset;
  const shown = datasetOfSamples(chosen);
  const samples = chosen.displayGroupsChk ? shown : working;
  const code = r`
    # One row for each sample
    ${samples} <- with(${source}, KivoChartGroups(${variable}, ${groupingVariable}))
    ${when(chosen.displayGroupsChk, `KivoLoadRefresh(${rString(shown)})`)}`;
  return { name: variable, samples, code };
}
