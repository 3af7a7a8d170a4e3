import { setImageAsync } from 'expo-clipboard';
import { captureRef } from 'react-native-view-shot';
import { decodeBase64 } from './decodeBase64';
import type { ViewPicture } from './types';

export type { ViewPicture } from './types';

export const viewPicture: ViewPicture = {
  copy: async (view) => setImageAsync(await captureRef(view, { format: 'png', result: 'base64' })),
  read: async (view) => decodeBase64(await captureRef(view, { format: 'png', result: 'base64' })),
  capture: (view) => captureRef(view, { format: 'jpg', quality: 0.5, width: 400, result: 'data-uri' }),
};
