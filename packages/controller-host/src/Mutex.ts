/** A lock that is passed on in the order of the requests. */
export class Mutex {
  #last: Promise<void> = Promise.resolve();

  /** Resolves to the function that releases the lock. Calling it again does nothing. */
  async acquire(): Promise<() => void> {
    const previous = this.#last;
    let release = () => {};
    this.#last = new Promise((resolve) => {
      release = resolve;
    });
    await previous;
    return release;
  }

  /** Runs the operation with the lock, and releases it even if the operation throws. */
  async run<Result>(operation: () => Promise<Result>): Promise<Result> {
    const release = await this.acquire();
    try {
      return await operation();
    } finally {
      release();
    }
  }
}
