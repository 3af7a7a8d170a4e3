import type { ViewPicture } from './types';

export type { ViewPicture } from './types';

export const viewPicture: ViewPicture = {
  async copy(view) {
    // In a browser this brings a whole painter of pages along, which the start should not have to load.
    const { captureRef } = await import('react-native-view-shot');
    const base64 = await captureRef(view, { format: 'png', result: 'base64' });
    const bytes = Uint8Array.from(atob(base64), (letter) => letter.charCodeAt(0));
    await navigator.clipboard.write([new ClipboardItem({ 'image/png': new Blob([bytes], { type: 'image/png' }) })]);
  },
};
