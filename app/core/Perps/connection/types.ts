import type { WebSocketConnectionState } from '@nembra/perps-controller';

/** What the screens see of the connection. `error` is a code of `PERPS_ERROR_CODES` or a message. */
export type PerpsConnectionState = {
  isConnected: boolean;
  isConnecting: boolean;
  /** The feeds may be asked for. */
  isInitialized: boolean;
  isDisconnecting: boolean;
  isInGracePeriod: boolean;
  error: string | null;
};

/** Who asks for the connection. */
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

/** Without `suppressError` the source decides whether a failure is shown. */
export type PerpsConnectOptions = { source?: PerpsConnectionSource; suppressError?: boolean };

/** The line to the exchange. What was received while it was not `isLive` no longer is: it has to be shown as old. */
export type PerpsLineState = {
  connectionState: WebSocketConnectionState;
  reconnectionAttempt: number;
  isOnline: boolean;
  isLive: boolean;
};
