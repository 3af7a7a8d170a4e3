import type { WebSocketConnectionState } from '@nembra/perps-controller';

/** The connection's state for the screens. `error` is a code of `PERPS_ERROR_CODES` or a message. */
export type PerpsConnectionState = {
  isConnected: boolean;
  isConnecting: boolean;
  /** Whether feeds can be subscribed to. */
  isInitialized: boolean;
  isDisconnecting: boolean;
  isInGracePeriod: boolean;
  error: string | null;
};

/** The callers of the connection. */
export const PERPS_CONNECTION_SOURCE = {
  UNSPECIFIED: 'unspecified',
  WALLET_ROOT_MOUNT: 'wallet_root_mount',
  WALLET_ROOT_RETRY: 'wallet_root_retry',
  WALLET_ROOT_FOREGROUND: 'wallet_root_foreground',
  TUTORIAL_PRELOAD: 'tutorial_preload',
  PERPS_CONNECTION_PROVIDER: 'perps_connection_provider',
} as const;

export type PerpsConnectionSource =
  (typeof PERPS_CONNECTION_SOURCE)[keyof typeof PERPS_CONNECTION_SOURCE] | 'ensure_connected';

/** Without `suppressError`, the source decides whether a failure is shown. */
export type PerpsConnectOptions = { source?: PerpsConnectionSource; suppressError?: boolean };

/** The socket's state. While `isLive` is false, shown data must be marked as outdated. */
export type PerpsLineState = {
  connectionState: WebSocketConnectionState;
  reconnectionAttempt: number;
  isOnline: boolean;
  isLive: boolean;
};
