/*
 * Takes pictures of a mounted view: PNG data for the clipboard or as bytes, and a small JPEG as a
 * data URI.
 */
import { setImageAsync } from 'expo-clipboard';
import { captureRef } from 'react-native-view-shot';
import { decodeBase64 } from './decodeBase64';
import type { ViewPicture } from './types';

export type { ViewPicture } from './types';

const WIDTH = 400;

export const viewPicture: ViewPicture = {
  copy: async (view) => setImageAsync(await captureRef(view, { format: 'png', result: 'base64' })),
  read: async (view) => decodeBase64(await captureRef(view, { format: 'png', result: 'base64' })),
  // Keeps the view's proportions: 360 by 720 becomes 400 by 800. A view without height would give
  // 0, so 1 is used instead.
  capture: async (view) => {
    // The library scales the picture only if both width and height are given.
    const height = await new Promise<number>((resolve) =>
      view.measure((_x, _y, fullWidth, fullHeight) => resolve(Math.round((fullHeight * WIDTH) / fullWidth) || 1)),
    );
    return captureRef(view, { format: 'jpg', quality: 0.5, width: WIDTH, height, result: 'data-uri' });
  },
};
