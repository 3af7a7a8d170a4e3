import { requireOptionalNativeModule } from 'expo';
import type { BackgroundTimer } from './types';

export type { BackgroundTimer } from './types';

// Ours, in `modules/background-timer`: React Native stops its own timers when the app leaves the screen.
const native = requireOptionalNativeModule<{ wait(milliseconds: number): Promise<void> }>('BackgroundTimer');

export const backgroundTimer: BackgroundTimer = {
  start(milliseconds, callback) {
    let isStopped = false;
    const ring = () => {
      if (!isStopped) callback();
    };
    // A binary that was built without the module rings when the app is back.
    if (native) native.wait(milliseconds).then(ring, ring);
    else setTimeout(ring, milliseconds);
    return () => {
      isStopped = true;
    };
  },
};
