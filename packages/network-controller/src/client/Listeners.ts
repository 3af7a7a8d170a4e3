export type Listener = (value: never) => void;

/** Who listens to which event. A listener that fails does not keep the others from hearing. */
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
        // It still has to surface, but not here.
        setTimeout(() => {
          throw error;
        });
      }
    }
  }
}
