import { QuoteMismatchError } from '@nembra/bridge-controller';
import { strings } from '~/locales/i18n';

/** In plain words, why nothing was sent. */
export function describeSubmitError(error: unknown): string {
  if (error instanceof QuoteMismatchError) return strings('bridge.submit_error.mismatch');
  const message = error instanceof Error ? error.message : '';
  if (message === 'The trade would fail') return strings('bridge.submit_error.would_fail');
  return strings('bridge.submit_error.other');
}
