import { dstVariable } from '../base';
import { showTable } from '../base/results';

export const factorVariable = () =>
  dstVariable({ label: 'Destination', filter: 'Ordinal|Nominal', required: true });

export const showContrasts = (dataset: string, factor: string) =>
  showTable(`contrasts(${dataset}$${factor})`, `Contrasts for ${factor}`);
