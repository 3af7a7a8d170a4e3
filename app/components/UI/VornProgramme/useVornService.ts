import { useIsFocused } from '@react-navigation/native';
import { useEffect, useSyncExternalStore } from 'react';
import { subscribeToVornSessions } from '~/util/vorn';

type Service<State> = { state: State; subscribe(listener: () => void): () => void; load(): Promise<void> };

/** Shows what a wallet's service knows, and lets it look again whenever the screen comes to the front. */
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
