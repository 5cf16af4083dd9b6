/** What a person has pointed at. By the time that something is done to it, it may stand elsewhere or be gone. */
export interface Picked<Place> {
  /** Where the grid shows it now. */
  shown(): Place | undefined;
  /** Where R will find it when it comes to the next request. */
  next(): Place | undefined;
}

/** A text that the person has typed into a cell. */
interface Typed {
  row: Picked<number>;
  variable: Picked<string>;
  text: string;
}

/** The grid has R insert a row before a place, or delete the one there; places count from 0. */
interface RowStep {
  row: number;
  by: 1 | -1;
}

/** The grid has R rename a variable. Without an old name it is a new one, at a place; without a new name it goes. */
interface VariableStep {
  from?: string;
  to?: string;
  at?: number;
}

type Step = RowStep | VariableStep;

const isOfRows = (step: Step): step is RowStep => 'row' in step;

function placeAfter(place: number, step: Step): number | undefined {
  if (!isOfRows(step) || place < step.row) return place;
  return step.by < 0 && place === step.row ? undefined : place + step.by;
}

const nameAfter = (name: string, step: Step) => (!isOfRows(step) && step.from === name ? step.to : name);

function namesAfter(names: string[], step: Step): string[] {
  if (isOfRows(step)) return names;
  const { from, to = '', at = names.length } = step;
  if (from !== undefined) return names.flatMap((name) => (name === from ? to || [] : name));
  // R may have described it already.
  return names.includes(to) ? names : names.toSpliced(at, 0, to);
}

/**
 * Keeps hold of the rows and variables that a person points at, whatever the grid has R do to others meanwhile. When R
 * code has put rows into another order, the picked ones are lost.
 */
export class Picks {
  /** R's number for the order of the rows shown; 0 before the first have come. */
  order = 0;
  /** All that the grid has had R do to this dataset, and in which order the person saw the rows then. */
  private readonly steps: (Step & { order: number })[] = [];
  /** How many of these the grid shows. */
  private shown = 0;
  private readonly typed: Typed[] = [];
  /** How many of these the rows shown had when they were asked for. */
  private typedBefore = 0;

  note(step: Step) {
    this.steps.push({ ...step, order: this.order });
  }

  noteTyped(typed: Typed) {
    this.typed.push(typed);
  }

  /** What was typed since the rows shown were asked for. */
  typedSince = (): Typed[] => this.typed.slice(this.typedBefore);

  /** Begins to wait for a page, which will show all steps so far. When it has come, tells whether rows have moved. */
  expect() {
    const [asked, typedBefore] = [this.steps.length, this.typed.length];
    return ({ order }: { order: number }): boolean => {
      const isOther = order !== this.order;
      const haveMoved = isOther || this.steps.slice(this.shown, asked).some(isOfRows);
      this.order = order;
      this.shown = asked;
      this.typedBefore = typedBefore;
      return haveMoved;
    };
  }

  /** The row that the person sees at a place. */
  row(place: number): Picked<number> {
    const { order } = this;
    // R has refused what was meant for rows in another order.
    const pick = this.follow(place, (now, step) => (step.order === order ? placeAfter(now, step) : now));
    const unlessLost = (find: typeof pick.next) => () => (order === this.order ? find() : undefined);
    return { shown: unlessLost(pick.shown), next: unlessLost(pick.next) };
  }

  /** The variable that the person sees under a name. */
  variable = (name: string): Picked<string> => this.follow(name, nameAfter);

  /** The variables' names as R will have them by the next request. */
  names = (shown: string[]): string[] => this.steps.slice(this.shown).reduce(namesAfter, shown);

  private follow<Place>(
    picked: Place,
    after: (place: Place, step: Step & { order: number }) => Place | undefined,
  ): Picked<Place> {
    const since = this.shown;
    const until = (end?: number) => {
      let now: Place | undefined = picked;
      for (const step of this.steps.slice(since, end)) if (now !== undefined) now = after(now, step);
      return now;
    };
    return { shown: () => until(this.shown), next: () => until() };
  }
}
