import { requireOptionalNativeModule } from 'expo';
import type { BackgroundTimer } from './types';

export type { BackgroundTimer } from './types';

// The native module in `modules/background-timer`. React Native's own timers pause in the background.
const native = requireOptionalNativeModule<{ wait(milliseconds: number): Promise<void> }>('BackgroundTimer');

export const backgroundTimer: BackgroundTimer = {
  start(milliseconds, callback) {
    let isStopped = false;
    const ring = () => {
      if (!isStopped) callback();
    };
    // In a binary without the module, the callback runs when the app is in the foreground again.
    if (native) native.wait(milliseconds).then(ring, ring);
    else setTimeout(ring, milliseconds);
    return () => {
      isStopped = true;
    };
  },
};
