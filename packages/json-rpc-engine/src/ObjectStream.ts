type DataListener = (message: unknown) => void;
type CloseListener = (error?: unknown) => void;

export type ObjectStreamOptions = {
  /** Handles written messages. `push` passes a message to the readers. By default all messages are passed on. */
  write?(message: unknown, push: DataListener): void;
  destroy?(): void;
};

/** A message stream that can be written to and read from. */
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

  /** If the handler throws, the stream ends. */
  write(message: unknown): void {
    if (this.#isDestroyed) return;
    try {
      if (this.#options.write) this.#options.write(message, this.push);
      else this.push(message);
    } catch (error) {
      this.destroy(error);
    }
  }

  /** Passes a message to the readers. */
  readonly push = (message: unknown): void => {
    if (this.#isDestroyed) return;
    for (const listener of [...this.#dataListeners]) listener(message);
  };

  onData(listener: DataListener): void {
    this.#dataListeners.add(listener);
  }

  /** Called once when the stream ends, with the error if there was one. */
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

/**
 * Connects the streams: messages read from each one are written to the next. When one ends, all end, and `onEnd` is
 * called once.
 */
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
