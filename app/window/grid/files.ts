/** Opens a dataset file; without a path the host asks for one. */
export function openFileDialog(_path?: string) {}

export async function saveDataset(): Promise<void> {}

export function saveasDataset() {}

/** Closes the active dataset, once the user has agreed. */
export async function closeDataset(): Promise<void> {}
