import { SessionError, type SessionErrorCode } from '@nembra/mobile-wallet-protocol';
import { strings } from '~/locales/i18n';
import { showAlert } from '~/util/alert';

const REASONS = {
  expired: 'expired',
  invalid: 'invalid',
  refused: 'refused',
  'timed-out': 'timed_out',
  unreachable: 'unreachable',
  'wrong-code': 'wrong_code',
} as const satisfies Partial<Record<SessionErrorCode, string>>;

/** Says in plain words why a connection did not come about. One that the user has called off needs none. */
export function showConnectionError(error: unknown): void {
  const code = error instanceof SessionError ? error.code : 'invalid';
  if (code === 'ended') return;
  showAlert({
    title: strings('sdk_connect_v2.failed.title'),
    message: strings(`sdk_connect_v2.failed.${REASONS[code]}`),
  });
}
