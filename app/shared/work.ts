/**
 * What a person has made in the page. The host keeps it for as long as the program runs: the next page begins with it,
 * when this one is lost, loaded anew or shown elsewhere.
 */
export interface Work {
  /** The text in the R editor; a page sends it when it has changed. */
  script?: string;
  tabs: WorkTab[];
  /** The result groups by their ids, as texts. A page sends those that have changed. */
  groups: Record<string, string>;
  /** The rows whose results are still to come. */
  running: string[];
}

export interface WorkTab {
  name: string;
  active: boolean;
  /** Those of its result groups, from top to bottom. */
  ids: string[];
}
