import type { BackButton } from './types';

export type { BackButton } from './types';

const listeners: (() => boolean)[] = [];

/**
 * Handles the browser's Back button. All screens share one URL, with an extra history entry before it. Going back leads
 * to that entry, which calls the listeners and then steps forward again.
 */
export const backButton: BackButton = {
  subscribe(listener) {
    if (listeners.length === 0) globalThis.addEventListener('popstate', goBack);
    listeners.push(listener);
    stepToFront();
    return () => {
      const index = listeners.lastIndexOf(listener);
      if (index >= 0) listeners.splice(index, 1);
      if (listeners.length === 0) globalThis.removeEventListener('popstate', goBack);
    };
  },
};

const FRONT = 'front';

function goBack(): void {
  if (history.state === FRONT) return;
  const isHandled = [...listeners].reverse().some((listener) => listener());
  if (isHandled) stepToFront();
  // No listener has handled it: leave the wallet.
  else history.back();
}

function stepToFront(): void {
  if (history.state !== FRONT) history.pushState(FRONT, '');
}
