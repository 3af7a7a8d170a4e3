import type { Unsubscribe } from '../types/provider';

type Listener<Value extends unknown[]> = { callback: (...value: Value) => void };

/** A changing value with its listeners. The same function may subscribe twice; each subscription ends separately. */
export class Topic<Value extends unknown[]> {
  readonly #listeners = new Set<Listener<Value>>();
  readonly #report: (error: unknown) => void;
  last: Value | undefined;

  constructor(report: (error: unknown) => void) {
    this.#report = report;
  }

  get size(): number {
    return this.#listeners.size;
  }

  /** Calls the listener with the last value at once, if there is one. */
  subscribe(callback: (...value: Value) => void): Unsubscribe {
    const listener = { callback };
    this.#listeners.add(listener);
    if (this.last) this.#tell(listener, this.last);
    return () => void this.#listeners.delete(listener);
  }

  publish(...value: Value): void {
    this.last = value;
    for (const listener of [...this.#listeners]) this.#tell(listener, value);
  }

  #tell(listener: Listener<Value>, value: Value): void {
    // Another listener may have ended this subscription just now.
    if (!this.#listeners.has(listener)) return;
    try {
      listener.callback(...value);
    } catch (error) {
      this.#report(error);
    }
  }
}
