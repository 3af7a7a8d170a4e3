const MOST_ENTRIES = 50;

/**
 * The history of one web view. The browser's history cannot be used, since the wallet's page and all frames share it.
 */
export class FrameHistory {
  #entries: string[] = [];
  #index = -1;
  #expectedIndex: number | undefined;

  get abilities(): { canGoBack: boolean; canGoForward: boolean } {
    return { canGoBack: this.#index > 0, canGoForward: this.#index < this.#entries.length - 1 };
  }

  /** Moves by some steps and returns the URL there, if any. The next page that loads is then treated as that entry. */
  step(by: number): string | undefined {
    const url = this.#entries[this.#index + by];
    if (url !== undefined) this.#expectedIndex = this.#index + by;
    return url;
  }

  arrive(url: string, replaces = false): void {
    const index = this.#expectedIndex ?? (replaces || url === this.#entries[this.#index] ? this.#index : undefined);
    this.#expectedIndex = undefined;
    if (index === undefined || index < 0) {
      this.#entries = [...this.#entries.slice(0, this.#index + 1), url].slice(-MOST_ENTRIES);
      this.#index = this.#entries.length - 1;
    } else {
      this.#entries[index] = url;
      this.#index = index;
    }
  }
}
