import { useEffect, useState } from 'react';

/**
 * The time in milliseconds after which a placeholder is replaced by the known values: one network that does not respond
 * must not hide all the others.
 */
export const PATIENCE_MS = 8000;

/** True while waiting for `awaited`, at most for `PATIENCE_MS`. A new value starts the time again. */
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
