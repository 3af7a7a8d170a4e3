const WINDOW_MS = 250;

/** Runs the first call at once; further calls within the interval run once, at its end. */
export class Throttle {
  #timer: ReturnType<typeof setTimeout> | undefined;
  #isWaiting = false;

  constructor(readonly run: () => void) {}

  schedule(): void {
    if (this.#timer) {
      this.#isWaiting = true;
      return;
    }
    this.#begin();
    this.run();
  }

  #begin(): void {
    this.#timer = setTimeout(() => {
      this.#timer = undefined;
      if (!this.#isWaiting) return;
      this.#isWaiting = false;
      this.#begin();
      this.run();
    }, WINDOW_MS);
  }

  cancel(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    this.#isWaiting = false;
  }
}
