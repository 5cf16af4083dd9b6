/** What parts of the window remember for the length of one run: maps of keys to values, each under a name. */
const records = new Map<string, Map<string, unknown>>();

export function saveKey(name: string, key: string, value: unknown) {
  const record = records.get(name) ?? new Map<string, unknown>();
  records.set(name, record.set(key, value));
}

/** The value last saved, or nothing when there is none. */
export function getKey<Value>(name: string, key: string): Value | undefined {
  return records.get(name)?.get(key) as Value | undefined;
}

/** Lets the dialogs that worked on the dataset `from` open again with `to`. */
export function followDataset(from: string, to: string) {
  for (const state of records.get('modals')?.values() ?? []) {
    const { dialog } = state as { dialog?: { dataset?: string } };
    if (dialog?.dataset === from) dialog.dataset = to;
  }
}
