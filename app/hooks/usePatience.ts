import { useEffect, useState } from 'react';

/** After this, a placeholder gives way to what is known: one silent network must not hide all the others. */
export const PATIENCE_MS = 8000;

/** True for a while from the moment at which something new is awaited. */
export function usePatience(awaited: string | false): boolean {
  const [givenUp, setGivenUp] = useState<string>();
  useEffect(() => {
    if (!awaited) return;
    const timer = setTimeout(() => setGivenUp(awaited), PATIENCE_MS);
    return () => {
      clearTimeout(timer);
      setGivenUp(undefined);
    };
  }, [awaited]);
  return awaited !== false && awaited !== givenUp;
}
