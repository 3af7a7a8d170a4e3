import { isNonceTakenError, NoLongerDueError } from '@nembra/transaction-controller';
import { strings } from '~/locales/i18n';

/**
 * Explains why a payment was not sent, if another one took its nonce or it is no longer due. Undefined for other
 * errors.
 */
export function describeObstacle(error: unknown): string | undefined {
  if (error instanceof NoLongerDueError) return strings(`confirm.lapsed.${error.code}`);
  return isNonceTakenError(error) ? strings('confirm.failure.nonce_taken') : undefined;
}
