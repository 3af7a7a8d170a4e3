export type AsyncBatcher<Item> = {
  /** Settles when the item's batch does. */
  submit(item: Item): Promise<void>;
  /** Starts the waiting batch, and resolves when all batches so far have ended. */
  flush(): Promise<void>;
};

type Waiting<Item> = { item: Item; resolve: () => void; reject: (error: unknown) => void };

/**
 * Collects items until none has arrived for a while, and passes them on together. Batches run one after the other, in
 * order.
 */
export function createAsyncBatcher<Item>(
  worker: (items: Item[]) => Promise<unknown>,
  waitMs = 200,
): AsyncBatcher<Item> {
  let waiting: Waiting<Item>[] = [];
  let timer: ReturnType<typeof setTimeout> | undefined;
  let tail: Promise<void> = Promise.resolve();

  function drain(): void {
    clearTimeout(timer);
    if (waiting.length === 0) return;
    const batch = waiting;
    waiting = [];
    tail = tail
      .then(() => worker(batch.map(({ item }) => item)))
      .then(
        () => batch.forEach(({ resolve }) => void resolve()),
        (error) => batch.forEach(({ reject }) => void reject(error)),
      );
  }

  return {
    submit(item) {
      clearTimeout(timer);
      timer = setTimeout(drain, waitMs);
      return new Promise((resolve, reject) => waiting.push({ item, resolve, reject }));
    },
    flush() {
      drain();
      return tail;
    },
  };
}
