import { Messenger } from '@nembra/controller-host';
import { createContext, type ReactNode, useContext, useEffect, useRef, useState } from 'react';
import type { RouteCapabilities, RouteMessenger } from '~/core/Engine';
import { AppLogger } from '~/util/logger';
import { useUIMessenger } from './UIMessengerProvider';

export const RouteMessengerContext = createContext<RouteMessenger | undefined>(undefined);

/** The messenger of the surrounding route. It can use only the capabilities that the route has declared. */
export function useRouteMessenger(): RouteMessenger {
  const messenger = useContext(RouteMessengerContext);
  if (!messenger) throw new Error('useRouteMessenger must be used within a route messenger context.');
  return messenger;
}

export const useMessenger = useRouteMessenger;

export type RouteWithMessengerProps = { path?: string; capabilities: RouteCapabilities; children: ReactNode };

/**
 * Renders its children when the route's messenger has its capabilities, and revokes them when the route is unmounted.
 */
export function RouteWithMessenger({ path, capabilities, children }: RouteWithMessengerProps) {
  const uiMessenger = useUIMessenger();
  const [messenger] = useState(() => createRouteMessenger({ path }));
  const [isDelegated, setIsDelegated] = useState(false);
  const lastChange = useRef<Promise<void>>(Promise.resolve());

  useEffect(() => {
    // Queue the changes: a late revocation would remove the capabilities of a newer delegation.
    const enqueue = (change: () => Promise<void>, outcome: boolean) => {
      lastChange.current = lastChange.current
        .then(change)
        .then(() => setIsDelegated(outcome))
        .catch((error) => AppLogger.error(error, `The messenger of the route ${path} could not be changed`));
    };
    enqueue(() => uiMessenger.delegate({ messenger, ...capabilities }), true);
    return () => enqueue(() => uiMessenger.revoke({ messenger, ...capabilities }), false);
  }, [uiMessenger, messenger, capabilities, path]);

  return isDelegated ? (
    <RouteMessengerContext.Provider value={messenger}>{children}</RouteMessengerContext.Provider>
  ) : null;
}

export function createRouteMessenger({ path }: { path?: string }): RouteMessenger {
  return new Messenger({ namespace: getRouteMessengerNamespace(path), captureException: AppLogger.error });
}

export function getRouteMessengerNamespace(path = ''): string {
  return `${path}Route`;
}
