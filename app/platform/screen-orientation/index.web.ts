/*
 * Records in the simulated phone's settings whether the screen may rotate, and turns nothing
 * itself.
 */
import { simulatedPhone } from '~/platform/simulated-phone';
import type { ScreenOrientation } from './types';

export type { ScreenOrientation } from './types';

export const screenOrientation: ScreenOrientation = {
  lockToPortrait: async () => simulatedPhone.set({ mayRotate: false }),
  unlock: async () => simulatedPhone.set({ mayRotate: true }),
};
