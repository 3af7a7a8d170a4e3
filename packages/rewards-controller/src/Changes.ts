/** Tells whether something has been forgotten or has changed since an answer was asked for. */
export class Changes {
  #count = 0;
  #lastOfAll = 0;
  readonly #last = new Map<string, number>();

  /** To be taken before a request. */
  get now(): number {
    return this.#count;
  }

  /** Without an id: everything. */
  note(id?: string): void {
    this.#count += 1;
    if (id === undefined) this.#lastOfAll = this.#count;
    else this.#last.set(id, this.#count);
  }

  hasChangedSince(then: number, id?: string): boolean {
    return this.#lastOfAll > then || (id !== undefined && (this.#last.get(id) ?? 0) > then);
  }
}
