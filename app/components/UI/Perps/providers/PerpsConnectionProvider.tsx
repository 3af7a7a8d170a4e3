import { ensureError, PERPS_CONSTANTS } from '@nembra/perps-controller';
import { createContext, type ReactNode, useContext, useEffect, useMemo, useRef, useState } from 'react';
import {
  PERPS_CONNECTION_SOURCE,
  PerpsConnectionManager,
  type PerpsConnectionState,
  type PerpsConnectOptions,
} from '~/core/Perps';
import { strings } from '~/locales/i18n';
import { appState } from '~/platform/app-state';
import { addBreadcrumb } from '~/util/errorReports';
import { AppLogger } from '~/util/logger';
import { usePerpsConnectionState } from '../hooks/usePerpsConnectionState';
import { PerpsConnectionErrorView } from './PerpsConnectionErrorView';

type PerpsConnection = PerpsConnectionState & {
  /** These functions never reject; failures are in `error`. */
  connect(): Promise<void>;
  disconnect(): Promise<void>;
  reconnectWithNewContext(options?: PerpsConnectOptions & { force?: boolean }): Promise<void>;
};

const PerpsConnectionContext = createContext<PerpsConnection | undefined>(undefined);

const ACTIONS = {
  connect: 'connection_connection',
  disconnect: 'connection_disconnection',
  reconnectWithNewContext: 'connection_reconnection',
  ensureConnectedOnEntry: 'connection_ensure_connected_on_entry',
} as const;

async function attempt(operation: keyof typeof ACTIONS, run: () => Promise<void>): Promise<void> {
  try {
    await run();
  } catch (error) {
    const name = `PerpsConnectionProvider.${operation}`;
    const provider = PerpsConnectionManager.getActiveProviderName();
    AppLogger.error(ensureError(error, name), {
      tags: {
        feature: PERPS_CONSTANTS.FeatureName,
        component: 'PerpsConnectionManager',
        action: ACTIONS[operation],
        ...(provider && { provider }),
      },
      context: { name, data: {} },
    });
  }
}

const operations = {
  connect: () =>
    attempt('connect', () =>
      PerpsConnectionManager.connect({ source: PERPS_CONNECTION_SOURCE.PERPS_CONNECTION_PROVIDER }),
    ),
  /** Reconnects after the app was in the background. The screens keep their data until then. */
  resume: () =>
    attempt('connect', () =>
      PerpsConnectionManager.connect({
        source: PERPS_CONNECTION_SOURCE.PERPS_CONNECTION_PROVIDER,
        suppressError: true,
      }),
    ),
  disconnect: () => attempt('disconnect', () => PerpsConnectionManager.disconnect()),
  reconnectWithNewContext: (options?: PerpsConnectOptions & { force?: boolean }) =>
    attempt('reconnectWithNewContext', () => PerpsConnectionManager.reconnectWithNewContext(options)),
};

/** Also checks an existing connection, which may have been lost unnoticed. */
async function enter(): Promise<void> {
  const wasConnected = PerpsConnectionManager.getConnectionState().isConnected;
  await operations.connect();
  if (!wasConnected) return;
  const name = 'PerpsConnectionProvider.ensureConnectedOnEntry';
  await attempt('ensureConnectedOnEntry', () =>
    PerpsConnectionManager.validateAndReconnect(name, false, { suppressError: false }),
  );
}

/** Keeps the exchange connected while its children are mounted. */
export function PerpsConnectionProvider({
  children,
  isFullScreen = false,
  suppressErrorView = false,
}: {
  children: ReactNode;
  /** Whether the children fill the screen, rather than being part of another one. */
  isFullScreen?: boolean;
  /** Whether the children show connection errors themselves. */
  suppressErrorView?: boolean;
}) {
  const state = usePerpsConnectionState();
  const [retryAttempts, setRetryAttempts] = useState(0);
  const shownError = useRef<string | null>(null);

  useEffect(() => {
    void enter();
    let isHolding = true;
    const release = () => {
      if (isHolding) void operations.disconnect();
      isHolding = false;
    };
    // In the background, prices would be loaded without being seen.
    const unsubscribe = appState.subscribe((phase) => {
      if (phase === 'background') release();
      if (phase !== 'active' || isHolding) return;
      isHolding = true;
      void operations.resume();
    });
    return () => {
      unsubscribe();
      release();
    };
  }, []);

  const error = suppressErrorView ? null : state.error;
  useEffect(() => {
    if (error && error !== shownError.current) {
      addBreadcrumb({
        category: 'perps.connection',
        message: 'PerpsConnectionErrorView shown',
        level: 'error',
        data: { errorCode: error, retryAttempts },
      });
    }
    shownError.current = error;
  }, [error, retryAttempts]);

  const handleRetry = async () => {
    setRetryAttempts((count) => count + 1);
    try {
      await PerpsConnectionManager.reconnectWithNewContext({ force: true });
      setRetryAttempts(0);
    } catch (failure) {
      const { message } = ensureError(failure, 'PerpsConnectionProvider.handleRetry');
      addBreadcrumb({
        category: 'perps.connection',
        message: 'Retry failed',
        level: 'warning',
        data: { error: message, retryAttempts },
      });
    }
  };

  const connection = useMemo(() => ({ ...state, ...operations }), [state]);
  return (
    <PerpsConnectionContext.Provider value={connection}>
      {error ? (
        <PerpsConnectionErrorView
          error={error}
          retryAttempts={retryAttempts}
          onRetry={handleRetry}
          hasBackButton={isFullScreen}
        />
      ) : (
        children
      )}
    </PerpsConnectionContext.Provider>
  );
}

export function usePerpsConnection(): PerpsConnection {
  const connection = useContext(PerpsConnectionContext);
  if (!connection) throw new Error(strings('perps.errors.connectionRequired'));
  return connection;
}
