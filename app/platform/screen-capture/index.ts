/*
 * Forbids and allows screenshots through expo-screen-capture, with the owner's name as the
 * library's key.
 */
import { allowScreenCaptureAsync, preventScreenCaptureAsync } from 'expo-screen-capture';
import type { ScreenCapture } from './types';

export type { ScreenCapture } from './types';

export const screenCapture: ScreenCapture = {
  forbid: (owner) => preventScreenCaptureAsync(owner),
  allow: (owner) => allowScreenCaptureAsync(owner),
};
