import { isNonceTakenError, NoLongerDueError } from '@nembra/transaction-controller';
import { strings } from '~/locales/i18n';

/** Why nothing was sent, where another payment or the end of its reason was in the way of this one. */
export function describeObstacle(error: unknown): string | undefined {
  if (error instanceof NoLongerDueError) return strings(`confirm.lapsed.${error.code}`);
  return isNonceTakenError(error) ? strings('confirm.failure.nonce_taken') : undefined;
}
