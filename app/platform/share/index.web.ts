import type { Share } from './types';

export type { Share } from './types';

export const share: Share = {
  async text(text) {
    // Most desktop browsers have no such choice; a mail is the nearest thing.
    if (typeof navigator.share !== 'function') return void window.open(`mailto:?body=${encodeURIComponent(text)}`);
    try {
      await navigator.share({ text });
    } catch (error) {
      if ((error as Error).name !== 'AbortError') throw error;
    }
  },
};
