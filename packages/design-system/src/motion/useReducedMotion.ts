import { useSyncExternalStore } from 'react';
import { AccessibilityInfo } from 'react-native';

const listeners = new Set<() => void>();
let isReduced: boolean | undefined;

/** Whether the user has turned on reduced motion on the phone. It is known shortly after the first frame. */
export function useReducedMotion(): boolean {
  return useSyncExternalStore(subscribe, () => isReduced === true);
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  if (isReduced === undefined) {
    isReduced = false;
    AccessibilityInfo.addEventListener('reduceMotionChanged', tell);
    // If the phone cannot answer, motion is not reduced.
    AccessibilityInfo.isReduceMotionEnabled().then(tell, () => undefined);
  }
  return () => listeners.delete(listener);
}

function tell(isReducedNow: boolean): void {
  isReduced = isReducedNow;
  for (const listener of listeners) listener();
}
