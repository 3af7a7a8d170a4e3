import { SessionError, type SessionErrorCode } from '@nembra/mobile-wallet-protocol';
import { type ConnectionFailure, tellOfFailure } from '~/core/RemoteConnections';

const REASONS = {
  expired: 'expired',
  invalid: 'invalid',
  refused: 'refused',
  'timed-out': 'timed_out',
  unreachable: 'unreachable',
  'wrong-code': 'wrong_code',
} as const satisfies Partial<Record<SessionErrorCode, ConnectionFailure>>;

/** Explains why a connection failed. If the user has cancelled it, nothing is shown. */
export function showConnectionError(error: unknown): void {
  const code = error instanceof SessionError ? error.code : 'invalid';
  if (code === 'ended') return;
  tellOfFailure(REASONS[code]);
}
