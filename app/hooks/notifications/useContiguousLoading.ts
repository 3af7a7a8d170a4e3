import { useEffect, useState } from 'react';

const PAUSE_MS = 100;

/** Combines the loading flags of two consecutive steps, and hides a short pause between them. */
export function useContiguousLoading(first: boolean | undefined, second: boolean | undefined): boolean {
  const isLoading = Boolean(first || second);
  const [isShown, setShown] = useState(false);
  useEffect(() => {
    if (isLoading) {
      setShown(true);
      return;
    }
    const timer = setTimeout(() => setShown(false), PAUSE_MS);
    return () => clearTimeout(timer);
  }, [isLoading]);
  return isShown;
}
