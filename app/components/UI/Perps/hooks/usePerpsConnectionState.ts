import { useSyncExternalStore } from 'react';
import { PerpsConnectionManager, type PerpsConnectionState, type PerpsLineState } from '~/core/Perps';

const subscribe = (listener: () => void) => PerpsConnectionManager.subscribe(listener);

export const usePerpsConnectionState = (): PerpsConnectionState =>
  useSyncExternalStore(subscribe, () => PerpsConnectionManager.getConnectionState());

/** How the line does. While it is not `isLive`, every price that is shown has to be marked as old. */
export const usePerpsLineState = (): PerpsLineState =>
  useSyncExternalStore(subscribe, () => PerpsConnectionManager.getLineState());
