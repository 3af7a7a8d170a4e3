import { useEffect, useState } from 'react';
import { crypto } from '~/platform/crypto';

/** Ample for one screen to open the next; what nobody has taken by then is forgotten. */
const LIFETIME_MS = 30_000;

const waiting = new Map<string, string>();

/**
 * Keeps a secret in memory for the screen that is about to open, and gives the key under which that screen takes it.
 * The key may travel as a route parameter; the secret may not, since parameters are kept with the navigation state.
 */
export function handOverSecret(secret: string): string {
  const key = crypto.randomUuid();
  waiting.set(key, secret);
  setTimeout(() => waiting.delete(key), LIFETIME_MS);
  return key;
}

/** The secret that was handed to this screen. Only the first screen that asks gets it, and keeps it until it closes. */
export function useHandedOverSecret(key: string | undefined): string | undefined {
  const [secret] = useState(() => (key === undefined ? undefined : waiting.get(key)));
  useEffect(() => {
    if (key !== undefined) waiting.delete(key);
  }, [key]);
  return secret;
}
