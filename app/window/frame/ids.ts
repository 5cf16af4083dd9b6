/** The stem of a dataset's page ids: its name without the characters that selectors give a meaning. */
export function replaceUnsupportedCharForJQ(name: string): string {
  return name.replace(/[:.[\],=@]/g, '');
}

const seen = new Set<string>();

/** A short token that this page has not given out before. */
export function freshToken(): string {
  const token = Math.random().toString(36).slice(2, 10);
  if (token.length < 8 || seen.has(token)) return freshToken();
  seen.add(token);
  return token;
}
