const FLUSH_DELAY_MS = 16;

/** Collects keys and hands over each once: a frame later, or at a flush. */
export class UpdateBatcher<Key> {
  readonly #keys = new Set<Key>();
  readonly #deliver: (key: Key) => void;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(deliver: (key: Key) => void) {
    this.#deliver = deliver;
  }

  add(key: Key): void {
    this.#keys.add(key);
    this.#timer ??= setTimeout(() => {
      this.#timer = undefined;
      this.flush();
    }, FLUSH_DELAY_MS);
  }

  flush(): void {
    const keys = [...this.#keys];
    this.#keys.clear();
    for (const key of keys) this.#deliver(key);
  }

  /** Forgets what waits. */
  clear(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    this.#keys.clear();
  }
}
