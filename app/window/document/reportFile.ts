/** What a report at `path` is called, the form that its file has, and the folder that it lies in, as written in R. */
export function reportFile(path: string): { folder: string; name: string; extension: string } {
  const [, folder = '', name = '', extension = ''] = /^(.*[\\/])?(.*?)(?:\.([^.]*))?$/s.exec(path) ?? [];
  return { folder: folder.replaceAll('\\', '/'), name, extension: extension.toLowerCase() };
}
