import { useIsFocused } from '@react-navigation/native';
import { useEffect, useSyncExternalStore } from 'react';
import { subscribeToVornSessions } from '~/util/vorn';

type Service<State> = { state: State; subscribe(listener: () => void): () => void; load(): Promise<void> };

/** Subscribes to the state of a wallet's service, and refreshes it whenever the screen gets focus. */
export function useVornService<State>(service: Service<State>, isConnected: boolean): State {
  const state = useSyncExternalStore(service.subscribe, () => service.state);
  const isFocused = useIsFocused();
  const isShown = isFocused && isConnected;
  useEffect(() => {
    if (!isShown) return;
    service.load();
    return subscribeToVornSessions(service.load);
  }, [service, isShown]);
  return state;
}
