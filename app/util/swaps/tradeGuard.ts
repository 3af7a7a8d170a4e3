const listeners = new Set<() => void>();
let isUnderWay = false;

/**
 * From the press until the submission has settled nothing else is sent, whatever screen or sheet asks for it: two
 * presses are one trade. Gives nothing when another submission is under way.
 */
export async function submitTradeOnce<Result>(submit: () => Promise<Result>): Promise<Result | undefined> {
  if (isUnderWay) return undefined;
  setIsUnderWay(true);
  try {
    return await submit();
  } finally {
    setIsUnderWay(false);
  }
}

export const isTradeUnderWay = (): boolean => isUnderWay;

export function subscribeToTradeGuard(listener: () => void): () => void {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

function setIsUnderWay(next: boolean): void {
  isUnderWay = next;
  for (const listener of [...listeners]) listener();
}
