/*
 * Passes reachability reports to the connection handler, from one second after mounting until
 * unmounting.
 */
import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { reachability } from '~/platform/reachability';
import { useConnectionHandler } from './useConnectionHandler';

/** Starts after the wallet's first screen is drawn. */
const START_UP_DELAY_MS = 1000;

export function useConnectionWatch(): void {
  const { connectionChangeHandler } = useConnectionHandler(useNavigation<NavigationReference>());
  useEffect(() => {
    let stopWatching: (() => void) | undefined;
    const timer = setTimeout(() => {
      stopWatching = reachability.subscribe((isConnected) => connectionChangeHandler({ isConnected }));
    }, START_UP_DELAY_MS);
    // Both phases need an end: before the delay is over there is only a timer to clear, afterwards
    // only a subscription. A new handler restarts the delay.
    return () => {
      clearTimeout(timer);
      stopWatching?.();
    };
  }, [connectionChangeHandler]);
}
