import { toFileName } from './toFileName';
import type { Share } from './types';

export { toFileName } from './toFileName';
export type { Share, SharedFile } from './types';

const DOWNLOAD_START_MS = 60_000;

export const share: Share = {
  async text(text) {
    // Most desktop browsers cannot share, so open an e-mail instead.
    if (typeof navigator.share !== 'function') return void window.open(`mailto:?body=${encodeURIComponent(text)}`);
    try {
      await navigator.share({ text });
    } catch (error) {
      if ((error as Error).name !== 'AbortError') throw error;
    }
  },

  async file({ name, mimeType, content }) {
    const href = URL.createObjectURL(new Blob([content], { type: mimeType }));
    Object.assign(document.createElement('a'), { href, download: toFileName(name) }).click();
    setTimeout(() => URL.revokeObjectURL(href), DOWNLOAD_START_MS);
  },

  // A download leaves no copy in the app.
  removeCopy() {},
};
