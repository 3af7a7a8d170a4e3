import type { BackButton } from './types';

export type { BackButton } from './types';

const listeners: (() => boolean)[] = [];

/**
 * The browser's own Back. All screens share one address, and one more entry of the history stands before it: whoever
 * goes back lands there, is heard, and is put back at the front.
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
  // Nothing is left to go back to in here.
  else history.back();
}

function stepToFront(): void {
  if (history.state !== FRONT) history.pushState(FRONT, '');
}
