/** Splits a chart into panels: what is added to its R text, or nothing without a variable to split by. */
export function createfacets(wrap: string, column: string, row: string, scale: string): string {
  const free = scale === 'free_x_and_y' ? 'free' : scale;
  const scales = (equals: string) => (free && free !== 'none' ? `,scales${equals}"${free}"` : '');
  const added = (call: string) => ` +\n\t ${call}`;
  if (wrap) return added(`facet_wrap(~${wrap}${scales('=')})`);
  if (row && column) return added(`facet_grid(${row}~${column}${scales('=')})`);
  if (row) return added(`facet_grid(${row}~ .${scales(' =')})`);
  if (column) return added(`facet_grid(. ~${column}${scales(' =')})`);
  return '';
}
