/*
 * Simulates the ban on screenshots as a list of owners in the simulated phone's settings.
 */
import { simulatedPhone } from '~/platform/simulated-phone';
import type { ScreenCapture } from './types';

export type { ScreenCapture } from './types';

const othersThan = (owner: string) =>
  simulatedPhone.settings.screenCaptureForbiddenBy.filter((other) => other !== owner);

export const screenCapture: ScreenCapture = {
  // Drop the owner before adding it, so that a single `allow` releases it.
  forbid: async (owner) => simulatedPhone.set({ screenCaptureForbiddenBy: [...othersThan(owner), owner] }),
  allow: async (owner) => simulatedPhone.set({ screenCaptureForbiddenBy: othersThan(owner) }),
};
