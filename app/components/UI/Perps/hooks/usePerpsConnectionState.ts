import { useSyncExternalStore } from 'react';
import { PerpsConnectionManager, type PerpsConnectionState, type PerpsLineState } from '~/core/Perps';

const subscribe = (listener: () => void) => PerpsConnectionManager.subscribe(listener);

export const usePerpsConnectionState = (): PerpsConnectionState =>
  useSyncExternalStore(subscribe, () => PerpsConnectionManager.getConnectionState());

/** The socket's state. While `isLive` is false, shown prices must be marked as outdated. */
export const usePerpsLineState = (): PerpsLineState =>
  useSyncExternalStore(subscribe, () => PerpsConnectionManager.getLineState());
