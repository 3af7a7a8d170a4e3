import { requireOptionalNativeModule } from 'expo';
import type { SteadyClock } from './types';

export type { SteadyClock } from './types';

// Ours, in `modules/steady-clock`: the clocks that React Native and Expo offer stand still while the phone sleeps.
const native = requireOptionalNativeModule<SteadyClock>('SteadyClock');

export const steadyClock: SteadyClock = {
  // A binary that was built without the module counts the time awake.
  now: () => (native ?? performance).now(),
};
