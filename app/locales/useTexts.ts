import { useSyncExternalStore } from 'react';
import { subscribeToTexts, textsRevision } from './i18n';

/** Renders the component again when the language or its texts change. The root component uses it for all screens. */
export function useTexts(): number {
  return useSyncExternalStore(subscribeToTexts, () => textsRevision);
}
