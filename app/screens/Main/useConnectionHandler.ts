import { useCallback, useEffect, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { KestlyticsEvents } from '~/core/Analytics';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectIsUnlocked } from '~/selectors/keyringController';
import { useAnalytics } from '~/util/analytics';

/** Shorter interruptions, such as a change of network, are not reported. */
const OFFLINE_DELAY_MS = 3000;

type ReachabilityReport = { isConnected?: boolean | null };

/** Opens the offline screen when the connection stays down; behind the lock screen, only after the unlock. */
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
      // Phones repeat reports, and sometimes cannot tell whether they are connected.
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
