import type { MarketPriceUpdate } from '@nembra/predict-controller';

type Subscribe = (tokenIds: string[], hear: (updates: MarketPriceUpdate[]) => void) => () => void;
type Listener = (updates: MarketPriceUpdate[]) => void;
/** Tokens with a shared subscription, which ends once none of them is needed. */
type Batch = { tokenIds: readonly string[]; unsubscribe: () => void };

/** Subscriptions are collected for this long, because many cards appear and disappear while the user scrolls. */
const GATHER_MS = 50;

/** Shares the venue's price subscription among all visible components. */
export function createPriceHub(subscribe: Subscribe) {
  const listeners = new Map<string, Set<Listener>>();
  const latest = new Map<string, MarketPriceUpdate>();
  const asked = new Set<string>();
  let batches: Batch[] = [];
  let isPlanned = false;

  function hear(updates: MarketPriceUpdate[]): void {
    const byListener = new Map<Listener, MarketPriceUpdate[]>();
    for (const update of updates) {
      latest.set(update.tokenId, update);
      for (const listener of listeners.get(update.tokenId) ?? []) {
        byListener.set(listener, [...(byListener.get(listener) ?? []), update]);
      }
    }
    for (const [listener, own] of byListener) listener(own);
  }

  function settle(): void {
    isPlanned = false;
    const isWanted = (tokenId: string) => listeners.has(tokenId);
    // Subscribe to new tokens first: without any subscription, the connection would close in between.
    const added = [...listeners.keys()].filter((tokenId) => !asked.has(tokenId));
    for (const tokenId of added) asked.add(tokenId);
    const over = batches.filter(({ tokenIds }) => !tokenIds.some(isWanted));
    batches = batches.filter((batch) => !over.includes(batch));
    if (added.length > 0) {
      const batch: Batch = { tokenIds: added, unsubscribe: () => undefined };
      batches.push(batch);
      batch.unsubscribe = subscribe(added, hear);
    }
    for (const { tokenIds, unsubscribe } of over) {
      for (const tokenId of tokenIds) {
        asked.delete(tokenId);
        // The price is no longer updated.
        latest.delete(tokenId);
      }
      unsubscribe();
    }
  }

  const plan = () => {
    if (isPlanned) return;
    isPlanned = true;
    setTimeout(settle, GATHER_MS);
  };

  /** Reports the known prices at once, and then each change. */
  return function listen(tokenIds: readonly string[], listener: Listener): () => void {
    for (const tokenId of tokenIds) listeners.set(tokenId, (listeners.get(tokenId) ?? new Set()).add(listener));
    const known = tokenIds.map((tokenId) => latest.get(tokenId)).filter((update) => update !== undefined);
    if (known.length > 0) listener(known);
    plan();
    return () => {
      for (const tokenId of tokenIds) {
        const own = listeners.get(tokenId);
        own?.delete(listener);
        if (own?.size === 0) listeners.delete(tokenId);
      }
      plan();
    };
  };
}
