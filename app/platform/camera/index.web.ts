import { useLayoutEffect } from 'react';
import { whilePhoneAsks } from '~/platform/phone-question';
import { simulatedPhone } from '~/platform/simulated-phone';
import type { Camera, CodeViewfinderProps } from './types';

export type { Camera, CameraAccess, CodeViewfinderProps } from './types';

const getAccess = async () => simulatedPhone.settings.cameraAccess;

/** In the browser, a simulated camera, which sees the QR code that a test sets. */
export const camera: Camera = {
  requestAccess: () => whilePhoneAsks(getAccess),
  getAccess,
  openSettings: async () => simulatedPhone.set({ appPhase: 'background' }),
  CodeViewfinder,
};

function CodeViewfinder({ onCode }: CodeViewfinderProps) {
  // Subscribe before the first paint: a test may show its code as soon as the viewfinder is visible.
  useLayoutEffect(() => {
    const look = () => {
      const { codeInSight } = simulatedPhone.settings;
      if (codeInSight) onCode(codeInSight);
    };
    look();
    return simulatedPhone.onChange(look);
  }, [onCode]);
  return null;
}
