/** Lets one at a time through, in the order in which they came. */
export class Mutex {
  #last: Promise<void> = Promise.resolve();

  /** Resolves to the function that lets the next one in. Calling it again does nothing. */
  async acquire(): Promise<() => void> {
    const previous = this.#last;
    let release = () => {};
    this.#last = new Promise((resolve) => {
      release = resolve;
    });
    await previous;
    return release;
  }

  /** Runs the operation in its turn. Its failure holds nobody up. */
  async run<Result>(operation: () => Promise<Result>): Promise<Result> {
    const release = await this.acquire();
    try {
      return await operation();
    } finally {
      release();
    }
  }
}
