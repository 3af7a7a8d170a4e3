import { useLayoutEffect } from 'react';
import { whilePhoneAsks } from '~/platform/phone-question';
import { simulatedPhone } from '~/platform/simulated-phone';
import type { Camera, CodeViewfinderProps } from './types';

export type { Camera, CameraAccess, CodeViewfinderProps } from './types';

const getAccess = async () => simulatedPhone.settings.cameraAccess;

/** A browser has none, unless a test gives its phone one and holds a code before it. */
export const camera: Camera = {
  requestAccess: () => whilePhoneAsks(getAccess),
  getAccess,
  openSettings: async () => simulatedPhone.set({ appPhase: 'background' }),
  CodeViewfinder,
};

function CodeViewfinder({ onCode }: CodeViewfinderProps) {
  // Together with the picture: a code that is held up as soon as that is seen would be missed otherwise.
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
