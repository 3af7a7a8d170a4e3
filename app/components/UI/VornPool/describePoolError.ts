import type { VornDailyPoolErrorCode } from '@nembra/vorn-protocol';
import { describeVornError } from '~/components/UI/VornProgramme';
import { strings, type TextKey } from '~/locales/i18n';

const KEY_BY_CODE: Record<VornDailyPoolErrorCode, TextKey> = {
  CONTEXT_CHANGED: 'vorn_pool.error.changed',
  INVALID_RESPONSE: 'vorn_pool.error.answer',
  ACCOUNT_UNAVAILABLE: 'vorn_pool.error.account',
  INVALID_CONFIGURATION: 'vorn_pool.error.configuration',
  QUOTE_EXPIRED: 'vorn_pool.error.quote',
  MIGRATION_OPEN: 'vorn_pool.error.migration',
  FEE_UNAVAILABLE: 'vorn_pool.error.fee',
  INVALID_AMOUNT: 'vorn_pool.error.amount',
  SOURCE_WINDOW_LIMIT: 'vorn_pool.error.window',
  INSUFFICIENT_ETH: 'vorn_pool.error.eth',
  INSUFFICIENT_RESERVE: 'vorn_pool.error.reserve',
  NO_CURSOR_ADVANCE: 'vorn_pool.error.advance',
  TRANSACTION_FAILED: 'vorn_pool.error.failed',
};
const isOwnCode = (code: unknown): code is VornDailyPoolErrorCode => Object.hasOwn(KEY_BY_CODE, String(code));

/** User message for an error of the daily pool. Other errors use some of the same codes with another meaning. */
export function describePoolError(error: Error): string {
  const { code } = error as { code?: unknown };
  return error.name === 'VornDailyPoolError' && isOwnCode(code) ? strings(KEY_BY_CODE[code]) : describeVornError(error);
}
