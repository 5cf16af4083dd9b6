import type { ColumnProperties } from '../../shared/backend';
import { levelsOf, rCall, when } from '../base';
import { measuresOf } from '../base/formulaTerms';

/** An R function that puts long names in lines of so many letters. It divides them behind hyphens only where it has to. */
const inLines = (names: string[], width: number) =>
  names.some((name) => name.length > width && name.includes('-'))
    ? `\\(name) stringr::str_wrap(name, ${width}, whitespace_only = FALSE)`
    : `scales::label_wrap(${width})`;

const areLong = (names: string[], width: number) => names.some(({ length }) => length > width);

/** The names on the x axis in lines, where there are long ones. Those of texts are not known. */
export function wrappedNames(variable: string, columns: ColumnProperties[], width = 30): string {
  const names = levelsOf(variable, columns);
  const isWrapped = measuresOf(columns).get(variable) === 'string' || areLong(names, width);
  return when(isWrapped, rCall('scale_x_discrete', { labels: inLines(names, width) }));
}

/** The same for those above panels. */
export function wrappedPanels(variables: string[], columns: ColumnProperties[]): string {
  const names = variables.flatMap((name) => levelsOf(name, columns));
  return when(areLong(names, 12), `as_labeller(${inLines(names, 12)})`);
}
