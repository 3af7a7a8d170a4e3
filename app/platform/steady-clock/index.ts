import { requireOptionalNativeModule } from 'expo';
import type { SteadyClock } from './types';

export type { SteadyClock } from './types';

// The native module in `modules/steady-clock`. The clocks of React Native and Expo stop while the phone sleeps.
const native = requireOptionalNativeModule<SteadyClock>('SteadyClock');

export const steadyClock: SteadyClock = {
  // Binaries without the module do not count the time in sleep.
  now: () => (native ?? performance).now(),
};
