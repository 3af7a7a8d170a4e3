/** Remembers changes, so that an answer requested before one can be ignored. */
export class Changes {
  #count = 0;
  #lastOfAll = 0;
  readonly #last = new Map<string, number>();

  /** Read this before a request, and pass it to `hasChangedSince` after it. */
  get now(): number {
    return this.#count;
  }

  /** Without an id, everything has changed. */
  note(id?: string): void {
    this.#count += 1;
    if (id === undefined) this.#lastOfAll = this.#count;
    else this.#last.set(id, this.#count);
  }

  hasChangedSince(then: number, id?: string): boolean {
    return this.#lastOfAll > then || (id !== undefined && (this.#last.get(id) ?? 0) > then);
  }
}
