import { decodeBase64 } from './decodeBase64';
import type { ViewPicture } from './types';

export type { ViewPicture } from './types';

export const viewPicture: ViewPicture = {
  async copy(view) {
    const bytes = await viewPicture.read(view);
    await navigator.clipboard.write([new ClipboardItem({ 'image/png': new Blob([bytes], { type: 'image/png' }) })]);
  },
  async read(view) {
    // In the browser this library includes a complete page renderer, so load it on first use only.
    const { captureRef } = await import('react-native-view-shot');
    return decodeBase64(await captureRef(view, { format: 'png', result: 'base64' }));
  },
};
