/*
 * Counts as online only while both the simulated phone and the browser are. A subscription watches
 * both but reports only changes of the combined state.
 */
import { simulatedPhone } from '~/platform/simulated-phone';
import type { Reachability } from './types';

export type { Reachability } from './types';

export const reachability: Reachability = {
  isOnline: async () => readOnline(),
  subscribe(listener) {
    let last: boolean | undefined;
    const report = () => {
      const isOnline = readOnline();
      // `last` starts as undefined, so the first report gets through.
      if (isOnline === last) return;
      last = isOnline;
      listener(isOnline);
    };
    const stop = simulatedPhone.onChange(report);
    globalThis.addEventListener?.('online', report);
    globalThis.addEventListener?.('offline', report);
    report();
    return () => {
      stop();
      globalThis.removeEventListener?.('online', report);
      globalThis.removeEventListener?.('offline', report);
    };
  },
};

function readOnline(): boolean {
  // Without a `navigator`, only the setting decides.
  return simulatedPhone.settings.isOnline && globalThis.navigator?.onLine !== false;
}
