/** What a report at `path` is called, and the form that its file has. */
export function reportFile(path: string): { name: string; extension: string } {
  const [, name = '', extension = ''] = /([^\\/]*?)(?:\.([^.\\/]*))?$/.exec(path) ?? [];
  return { name, extension: extension.toLowerCase() };
}
