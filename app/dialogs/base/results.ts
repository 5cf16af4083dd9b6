import { rString } from '../../shared/rText';
import { r, rCall } from './rCode';

/** R text that shows a result as a table, below a title where it does not bring its own. */
export function showTable(result: string, title = ''): string {
  const named = { singleTableOutputHeader: title && rString(title) };
  const line = rCall('KivoFormat', result, named);
  return line.includes('\n') ? `${result} %>%\n  ${rCall('KivoFormat', named)}` : line;
}

interface Groups {
  dataset: string;
  /** The variables that make the groups. */
  by: string[];
  of: string;
  /** The R call of each statistic by the head of its column; `%` stands for the variable. */
  statistics: Record<string, string>;
}

/** R text that describes a variable in each group. */
export function describeGroups({ dataset, by, of, statistics }: Groups): string {
  const columns = Object.fromEntries(
    Object.entries(statistics).map((column) => column.map((text) => text.replaceAll('%', of))),
  );
  // A statistic that is called like the variable would take its place in those after it.
  const apart = Object.hasOwn(columns, of) ? [rCall('data.frame', columns)] : [columns];
  return r`
    ${dataset} %>%
      dplyr::group_by(${by}) %>%
      ${rCall('dplyr::summarize', ...apart, { '.groups': '"drop"' })}`;
}
