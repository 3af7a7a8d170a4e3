const WINDOW_MS = 250;

/** Lets the first call through at once, and of all others within a moment only one, at its end. */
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
