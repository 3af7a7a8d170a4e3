const FLUSH_DELAY_MS = 16;

/** Collects keys and delivers each of them once: a frame later, or at a flush. */
export class UpdateBatcher<Key> {
  readonly #keys = new Set<Key>();
  readonly #deliver: (key: Key, isLast: boolean) => void;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(deliver: (key: Key, isLast: boolean) => void) {
    this.#deliver = deliver;
  }

  add(key: Key): void {
    this.#keys.add(key);
    this.#flushSoon();
  }

  flush(): void {
    try {
      const keys = [...this.#keys];
      for (const key of keys) if (this.#keys.delete(key)) this.#deliver(key, key === keys.at(-1));
    } finally {
      // If delivering one key throws, the other keys are still delivered.
      if (this.#keys.size > 0) this.#flushSoon();
    }
  }

  /** Drops all pending keys. */
  clear(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    this.#keys.clear();
  }

  #flushSoon(): void {
    this.#timer ??= setTimeout(() => {
      this.#timer = undefined;
      this.flush();
    }, FLUSH_DELAY_MS);
  }
}
