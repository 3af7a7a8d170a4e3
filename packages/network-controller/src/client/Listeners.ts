export type Listener = (value: never) => void;

/** Event listeners by event. A listener that throws does not stop the others. */
export class Listeners {
  readonly #byEvent = new Map<string, Set<Listener>>();

  add(event: string, listener: Listener): void {
    this.#byEvent.set(event, (this.#byEvent.get(event) ?? new Set()).add(listener));
  }

  remove(event: string, listener: Listener): void {
    this.#byEvent.get(event)?.delete(listener);
  }

  has(event: string): boolean {
    return (this.#byEvent.get(event)?.size ?? 0) > 0;
  }

  clear(): void {
    this.#byEvent.clear();
  }

  tell(event: string, value: unknown): void {
    for (const listener of [...(this.#byEvent.get(event) ?? [])]) {
      try {
        (listener as (value: unknown) => void)(value);
      } catch (error) {
        // The error is thrown outside of this loop, so that it is still reported.
        setTimeout(() => {
          throw error;
        });
      }
    }
  }
}
