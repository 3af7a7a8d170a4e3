import { useSyncExternalStore } from 'react';
import { subscribeToTexts, textsRevision } from './i18n';

/** Draws its component again when the language or its texts change. The root does it for all screens. */
export function useTexts(): number {
  return useSyncExternalStore(subscribeToTexts, () => textsRevision);
}
