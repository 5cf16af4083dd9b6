// Plain JavaScript, because the set-up fills them in as well.

/**
 * Fills `${NAME}` in the values; a variable whose value comes to nothing is left out.
 * @param {Record<string, string>} env
 * @param {NodeJS.ProcessEnv} values
 */
export function fillPlaceholders(env, values) {
  /** @type {Record<string, string>} */
  const filled = {};
  for (const [name, value] of Object.entries(env)) {
    const text = value.replace(/\$\{(\w+)\}/g, (_, placeholder) => values[placeholder] ?? '');
    if (text) filled[name] = text;
  }
  return filled;
}
