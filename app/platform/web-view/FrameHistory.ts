const MOST_ENTRIES = 50;

/** A frame's own history is shared with the wallet's page and all other frames, so a web view keeps one beside it. */
export class FrameHistory {
  #entries: string[] = [];
  #index = -1;
  #expectedIndex: number | undefined;

  get abilities(): { canGoBack: boolean; canGoForward: boolean } {
    return { canGoBack: this.#index > 0, canGoForward: this.#index < this.#entries.length - 1 };
  }

  /** The address so many steps away, if there is one. The next page that arrives is taken for it. */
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
