/*
 * Locks the screen to upright portrait, not upside down, or releases it, through
 * expo-screen-orientation.
 */
import { lockAsync, OrientationLock, unlockAsync } from 'expo-screen-orientation';
import type { ScreenOrientation } from './types';

export type { ScreenOrientation } from './types';

export const screenOrientation: ScreenOrientation = {
  lockToPortrait: () => lockAsync(OrientationLock.PORTRAIT_UP),
  unlock: () => unlockAsync(),
};
