/*
 * Derives the app's phase from the browser tab and the simulated phone. A hidden tab always counts
 * as background, whatever the simulated phone's settings say.
 */
import { simulatedPhone } from '~/platform/simulated-phone';
import type { AppPhase, AppState } from './types';

export type { AppPhase, AppState } from './types';

export const appState: AppState = {
  current: (): AppPhase => (globalThis.document?.hidden ? 'background' : simulatedPhone.settings.appPhase),
  subscribe(listener) {
    let last = appState.current();
    const report = () => {
      const phase = appState.current();
      // Both sources call this, also for changes that leave the phase as it was.
      if (phase === last) return;
      last = phase;
      listener(phase);
    };
    const stop = simulatedPhone.onChange(report);
    globalThis.document?.addEventListener('visibilitychange', report);
    return () => {
      stop();
      globalThis.document?.removeEventListener('visibilitychange', report);
    };
  },
};
