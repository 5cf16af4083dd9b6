/** The call that splits a chart into panels; nothing without a variable to split by. */
export function facetCall(wrap: string, column: string, row: string, scale: string): string {
  const free = scale === 'free_x_and_y' ? 'free' : scale;
  const scales = free && free !== 'none' ? `, scales = "${free}"` : '';
  if (wrap) return `facet_wrap(~ ${wrap}${scales})`;
  return row || column ? `facet_grid(${row || '.'} ~ ${column || '.'}${scales})` : '';
}
