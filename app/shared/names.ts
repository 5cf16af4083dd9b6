/** The first of "stem1", "stem2", … that is still free. */
export function firstFree(stem: string, taken: string[]): string {
  const names = new Set(taken);
  let number = 1;
  while (names.has(stem + number)) number++;
  return stem + number;
}
