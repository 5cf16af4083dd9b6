const lineFeed = 0x0a;

/** Cuts the bytes of a stream into lines. They are decoded line by line, so no character is ever torn apart. */
export class NewlineTransformer {
  readonly #terminator: Buffer;
  /** The unfinished last line, in the pieces in which it came: a long line is put together only once. */
  #lastLineData: Buffer[] = [];

  constructor(terminator: string) {
    this.#terminator = Buffer.from(terminator);
  }

  /** The lines that this piece completes; empty lines are left out. */
  take(piece: Buffer): string[] {
    const lines: string[] = [];
    let start = 0;
    for (let at = piece.indexOf(lineFeed); at >= 0; at = piece.indexOf(lineFeed, at + 1)) {
      const line = Buffer.concat([...this.#lastLineData, piece.subarray(start, at + 1)]);
      if (!line.subarray(-this.#terminator.length).equals(this.#terminator)) continue;
      if (line.length > this.#terminator.length) {
        lines.push(line.toString('utf8', 0, line.length - this.#terminator.length));
      }
      this.#lastLineData = [];
      start = at + 1;
    }
    if (start < piece.length) this.#lastLineData.push(piece.subarray(start));
    return lines;
  }

  /** The unfinished last line, once the stream has ended. */
  finish(): string[] {
    const line = Buffer.concat(this.#lastLineData).toString();
    this.#lastLineData = [];
    return line ? [line] : [];
  }
}
