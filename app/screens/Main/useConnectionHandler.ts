import { useCallback, useEffect, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { KestlyticsEvents } from '~/core/Analytics';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectIsUnlocked } from '~/selectors/keyringController';
import { useAnalytics } from '~/util/analytics';

/** A shorter gap, such as between two networks, is not worth a word. */
const OFFLINE_DELAY_MS = 3000;

type ReachabilityReport = { isConnected?: boolean | null };

/** Opens the offline screen when the connection stays down. Behind the lock screen it waits. */
export function useConnectionHandler({ navigate }: Pick<NavigationReference, 'navigate'>) {
  const { trackEvent, createEventBuilder } = useAnalytics();
  const isUnlocked = useSelector(selectIsUnlocked);
  const [isOffline, setIsOffline] = useState(false);
  const wasConnected = useRef(true);

  useEffect(() => {
    if (!isOffline || !isUnlocked) return;
    const timer = setTimeout(() => navigate('OfflineModeView', { autoDismissOnReconnect: true }), OFFLINE_DELAY_MS);
    return () => clearTimeout(timer);
  }, [isOffline, isUnlocked, navigate]);

  const connectionChangeHandler = useCallback(
    (report?: ReachabilityReport) => {
      const isConnected = report?.isConnected;
      // Phones repeat themselves, and sometimes cannot tell.
      if (typeof isConnected !== 'boolean' || isConnected === wasConnected.current) return;
      wasConnected.current = isConnected;
      setIsOffline(!isConnected);
      const event = isConnected ? KestlyticsEvents.CONNECTION_RESTORED : KestlyticsEvents.CONNECTION_DROPPED;
      trackEvent(createEventBuilder(event).build());
    },
    [trackEvent, createEventBuilder],
  );

  return { connectionChangeHandler };
}
