import { rString } from '../../shared/rText';
import { rCall, when } from './rCode';

/** The call that splits a chart into panels; nothing without a variable to split by. */
export function facetCall(wrap: string, column: string, row: string, scale: string, labeller = ''): string {
  const free = scale === 'free_x_and_y' ? 'free' : scale;
  const options = { scales: when(free && free !== 'none', rString(free)), labeller };
  if (wrap) return rCall('facet_wrap', `~ ${wrap}`, options);
  return when(row || column, rCall('facet_grid', `${row || '.'} ~ ${column || '.'}`, options));
}
