type Callback = () => void;

/** Notifies the perps screens when cached data is no longer valid. */
export class PerpsCacheInvalidatorService {
  static #instance: PerpsCacheInvalidatorService | undefined;
  readonly subscribers = new Map<string, Set<Callback>>();

  static getInstance(): PerpsCacheInvalidatorService {
    PerpsCacheInvalidatorService.#instance ??= new PerpsCacheInvalidatorService();
    return PerpsCacheInvalidatorService.#instance;
  }

  subscribe(cacheType: string, callback: Callback): () => void {
    const callbacks = this.subscribers.get(cacheType) ?? new Set();
    this.subscribers.set(cacheType, callbacks);
    callbacks.add(callback);
    return () => callbacks.delete(callback);
  }

  invalidate(cacheType: string): void {
    for (const callback of [...(this.subscribers.get(cacheType) ?? [])]) {
      try {
        callback();
      } catch {
        // A failing callback must not keep the others from being called.
      }
    }
  }

  invalidateAll(): void {
    for (const cacheType of this.subscribers.keys()) this.invalidate(cacheType);
  }

  getSubscriberCount(cacheType: string): number {
    return this.subscribers.get(cacheType)?.size ?? 0;
  }

  _clearAllSubscribers(): void {
    this.subscribers.clear();
  }
}

export const PerpsCacheInvalidator = PerpsCacheInvalidatorService.getInstance();
