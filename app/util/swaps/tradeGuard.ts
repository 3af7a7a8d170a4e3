const listeners = new Set<() => void>();
let current: symbol | undefined;

/**
 * From the press until the submission has settled nothing else is sent, whatever screen or sheet asks for it: two
 * presses are one trade. Gives nothing when another submission is under way.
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

/** With the wallet ends whatever it was sending, without an answer. The next wallet would wait for it for ever. */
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
