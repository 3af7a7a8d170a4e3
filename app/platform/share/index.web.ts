import type { Share } from './types';

export type { Share } from './types';

export const share: Share = {
  isAvailable: () => typeof navigator.share === 'function',
  async text(text) {
    try {
      await navigator.share({ text });
    } catch (error) {
      if ((error as Error).name !== 'AbortError') throw error;
    }
  },
};
