type DataListener = (message: unknown) => void;
type CloseListener = (error?: unknown) => void;

export type ObjectStreamOptions = {
  /** Handles what is written. `push` gives it, or anything else, to whoever reads. Everything passes when absent. */
  write?(message: unknown, push: DataListener): void;
  destroy?(): void;
};

/** A stream of messages with two ends: what is written to it, and what is read from it. */
export class ObjectStream {
  readonly #options: ObjectStreamOptions;
  readonly #dataListeners = new Set<DataListener>();
  readonly #closeListeners = new Set<CloseListener>();
  #isDestroyed = false;

  constructor(options: ObjectStreamOptions = {}) {
    this.#options = options;
  }

  get isDestroyed(): boolean {
    return this.#isDestroyed;
  }

  /** A failure ends the stream. */
  write(message: unknown): void {
    if (this.#isDestroyed) return;
    try {
      if (this.#options.write) this.#options.write(message, this.push);
      else this.push(message);
    } catch (error) {
      this.destroy(error);
    }
  }

  /** Gives a message to whoever reads. */
  readonly push = (message: unknown): void => {
    if (this.#isDestroyed) return;
    for (const listener of [...this.#dataListeners]) listener(message);
  };

  onData(listener: DataListener): void {
    this.#dataListeners.add(listener);
  }

  /** Hears of the end once, and of the error that caused it. */
  onClose(listener: CloseListener): void {
    this.#closeListeners.add(listener);
  }

  destroy(error?: unknown): void {
    if (this.#isDestroyed) return;
    this.#isDestroyed = true;
    this.#options.destroy?.();
    const listeners = [...this.#closeListeners];
    this.#dataListeners.clear();
    this.#closeListeners.clear();
    for (const listener of listeners) listener(error);
  }
}

/** Lets what is read from each stream be written to the next. When one ends, all do; then `onEnd` is called, once. */
export function pipeline(streams: readonly ObjectStream[], onEnd: (error?: unknown) => void): void {
  let hasEnded = false;
  for (const [index, stream] of streams.entries()) {
    const next = streams[index + 1];
    if (next) stream.onData((message) => next.write(message));
    stream.onClose((error) => {
      if (hasEnded) return;
      hasEnded = true;
      for (const other of streams) other.destroy();
      onEnd(error);
    });
  }
}
