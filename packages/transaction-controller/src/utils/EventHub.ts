/**
 * Keeps a set of listeners for each event name and calls them synchronously, in the order they
 * were added. Adding the same function twice for one name keeps it once.
 */
type Listeners<Events extends Record<string, unknown[]>> = {
  [Name in keyof Events]?: Set<(...payload: Events[Name]) => void>;
};

/** Typed events between the parts of the controller. */
export class EventHub<Events extends Record<string, unknown[]>> {
  #listeners: Listeners<Events> = {};

  /** Returns the function that removes the listener. */
  on<Name extends keyof Events>(name: Name, listener: (...payload: Events[Name]) => void): () => void {
    const listeners = this.#listeners[name] ?? new Set();
    this.#listeners[name] = listeners.add(listener);
    return () => {
      listeners.delete(listener);
      if (listeners.size === 0) delete this.#listeners[name];
    };
  }

  emit<Name extends keyof Events>(name: Name, ...payload: Events[Name]): void {
    // Loops over a copy, so listeners added or removed meanwhile don't change this round. One that
    // throws stops the rest.
    for (const listener of [...(this.#listeners[name] ?? [])]) listener(...payload);
  }

  removeAllListeners(): void {
    this.#listeners = {};
  }
}
