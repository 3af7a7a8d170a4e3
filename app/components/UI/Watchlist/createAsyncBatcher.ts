export type AsyncBatcher<Item> = {
  /** Settles with the batch of the item. */
  submit(item: Item): Promise<void>;
  /** Starts what waits, and settles when every batch so far has ended. */
  flush(): Promise<void>;
};

type Waiting<Item> = { item: Item; resolve: () => void; reject: (error: unknown) => void };

/** Hands items on together once no other has come for a while. Batches run one after the other, in order. */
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
