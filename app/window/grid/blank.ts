/** Asks for a blank dataset under the next free name. */
export function addNewDataset() {}

/**
 * Takes the padding off the active dataset when it is a blank one; done when the grid shows it so. A dialog
 * fills its lists afterwards.
 */
export async function processNewBlankDataset(): Promise<void> {}

/** Puts the padding back that `processNewBlankDataset` took off. */
export function undoProcessNewBlankDataset() {}
