import { useSyncExternalStore } from 'react';
import { AccessibilityInfo } from 'react-native';

const listeners = new Set<() => void>();
let isReduced: boolean | undefined;

/** Whether the user has asked the phone for less motion. Its first answer comes a moment after the first frame. */
export function useReducedMotion(): boolean {
  return useSyncExternalStore(subscribe, () => isReduced === true);
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  if (isReduced === undefined) {
    isReduced = false;
    AccessibilityInfo.addEventListener('reduceMotionChanged', tell);
    // A phone that cannot say has not been asked for less.
    AccessibilityInfo.isReduceMotionEnabled().then(tell, () => undefined);
  }
  return () => listeners.delete(listener);
}

function tell(isReducedNow: boolean): void {
  isReduced = isReducedNow;
  for (const listener of listeners) listener();
}
