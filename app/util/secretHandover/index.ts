import { useEffect, useState } from 'react';
import { crypto } from '~/platform/crypto';

/** A secret that no screen has taken by then is dropped. */
const LIFETIME_MS = 30_000;

const waiting = new Map<string, string>();

/**
 * Keeps a secret in memory for the next screen, and returns the key with which that screen reads it. Pass the key as a
 * route parameter, never the secret: the navigation state stores parameters.
 */
export function handOverSecret(secret: string): string {
  const key = crypto.randomUuid();
  waiting.set(key, secret);
  setTimeout(() => waiting.delete(key), LIFETIME_MS);
  return key;
}

/**
 * Reads the secret that was handed to this screen. Only the first screen that reads it gets it, and keeps it until it
 * closes.
 */
export function useHandedOverSecret(key: string | undefined): string | undefined {
  const [secret] = useState(() => (key === undefined ? undefined : waiting.get(key)));
  useEffect(() => {
    if (key !== undefined) waiting.delete(key);
  }, [key]);
  return secret;
}
