import type { MarketPriceUpdate } from '@nembra/predict-controller';

type Subscribe = (tokenIds: string[], hear: (updates: MarketPriceUpdate[]) => void) => () => void;
type Listener = (updates: MarketPriceUpdate[]) => void;
/** Tokens that were asked for together, and end together once nobody wants any of them. */
type Batch = { tokenIds: readonly string[]; unsubscribe: () => void };

/** Cards that come and go while somebody scrolls are asked for, and given up, by the handful. */
const GATHER_MS = 50;

/** One line to the venue's prices for all that is on the screens. */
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
    // First what is new: the line would close between the two.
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
        // Nobody keeps it up to date any more.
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

  /** Tells what is known at once, and then each change. */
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
