import { type AppStateStatus, AppState as NativeAppState } from 'react-native';
import type { AppPhase, AppState } from './types';

export type { AppPhase, AppState } from './types';

export const appState: AppState = {
  current: () => toPhase(NativeAppState.currentState),
  subscribe(listener) {
    const subscription = NativeAppState.addEventListener('change', (status) => listener(toPhase(status)));
    return () => subscription.remove();
  },
};

// While the app starts, the system may not know its state yet.
function toPhase(status: AppStateStatus): AppPhase {
  return status === 'background' || status === 'inactive' ? status : 'active';
}
