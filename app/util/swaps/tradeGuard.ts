const listeners = new Set<() => void>();
let current: symbol | undefined;

/**
 * Submits a trade unless another submission is in progress anywhere in the app, so that a double press sends only one
 * trade. Resolves to undefined if it did not submit.
 */
export async function submitTradeOnce<Result>(submit: () => Promise<Result>): Promise<Result | undefined> {
  if (current) return undefined;
  const own = Symbol();
  setCurrent(own);
  try {
    return await submit();
  } finally {
    if (current === own) setCurrent(undefined);
  }
}

export const isTradeBeingSubmitted = (): boolean => current !== undefined;

/**
 * Call this when the wallet is erased: a submission in progress never settles then, and would block the next wallet's
 * trades.
 */
export const releaseTradeGuard = (): void => setCurrent(undefined);

export function subscribeToTradeGuard(listener: () => void): () => void {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

function setCurrent(next: symbol | undefined): void {
  current = next;
  for (const listener of [...listeners]) listener();
}
