/*
 * Turns an error into one translated message for the user. The checks run from the most specific
 * evidence to the least: an error code from the table, an obstacle known to the shared helper,
 * then the name, text, status and class of the error. The first match wins, so moving a check
 * changes the message of errors that fit several of them. What nothing recognises ends in a
 * general message.
 */
import { ConnectionLostError } from '@nembra/controller-host';
import { VornApiError } from '@nembra/vorn-protocol';
import { isVornRefusal } from '~/core/VornWorkflows';
import { strings, type TextKey } from '~/locales/i18n';
import { describeObstacle } from '~/util/describeObstacle';
import { type VornAmount, VornShortfallError } from '~/util/vorn/transactions';
import { writeAmount } from '~/util/vorn/write-amounts';

/** Messages by error code, whichever service has thrown the error. */
const KEY_BY_CODE = new Map<unknown, TextKey>(
  Object.entries({
    USER_REJECTED: 'vorn.error.rejected',
    INSUFFICIENT_GAS_BALANCE: 'vorn.error.gas',
    INSUFFICIENT_TOKEN_BALANCE: 'vorn.error.balance',
    RPC_UNAVAILABLE: 'vorn.error.network',
    QUOTE_EXPIRED: 'vorn.error.quote_expired',
    QUOTE_USED: 'vorn.error.quote_expired',
    PAYMENT_TERMS_CHANGED: 'vorn.error.terms_changed',
    TRADING_PAUSED: 'vorn.error.paused',
    PROGRAMME_PAUSED: 'vorn.error.paused',
    INSUFFICIENT_RESERVE: 'vorn.error.reserve',
    INSUFFICIENT_ALLOWANCE: 'vorn.error.allowance',
    PRIVATE_CLAIM_CHANGED: 'vorn.error.claim_changed',
    CLAIM_NEEDS_REVIEW: 'vorn.error.claim_review',
    INSUFFICIENT_POINTS: 'vorn.error.balance',
    INSUFFICIENT_POSITION: 'vorn.error.balance',
    BUSINESS_SCOPE_CHANGED: 'vorn.error.period_changed',
    WRONG_TOKENS: 'vorn.error.wrong_contracts',
    UNFAIR_TRIAL: 'vorn.error.unfair',
  } as const),
);
const UNAUTHORIZED = 401;

/**
 * User message for an error: its cause and what to do. Activity is mentioned only if something may have been paid, and
 * not after a mere question for a price.
 */
export function describeVornError(error: Error, { isQuote = false } = {}): string {
  // `Error` declares none of these fields, hence the cast. Each may be missing.
  const { code, errorCode, status } = error as { code?: unknown; errorCode?: unknown; status?: unknown };
  // `errorCode` counts when `code` is null or undefined. A code that is not in the table finds
  // nothing here, and the error goes on to the checks below.
  const known = KEY_BY_CODE.get(code ?? errorCode);
  if (known) return strings(known);
  const obstacle = describeObstacle(error);
  if (obstacle) return obstacle;
  if (error.name === 'VornTransactionFailedError') return strings('ecosystem.error.payment_failed');
  // The contracts on the chain differ from those in the programme's configuration.
  if (error.message.includes('deployment does not match')) return strings('vorn.error.wrong_contracts');
  // Reached by a 401 whose code is not in the table; a listed code has already decided the
  // message.
  if (status === UNAUTHORIZED) return strings('vorn.missing_session');
  if (error instanceof VornShortfallError) return describeShortfall(error);
  if (isVornRefusal(error)) return strings(isQuote ? 'vorn.error.no_quote' : 'vorn.error.refused');
  // Neither class proves that a payment went wrong, so these get the message for failed loading.
  // Refusals have to be sorted out before this line.
  const isUnanswered = error instanceof VornApiError || error instanceof ConnectionLostError;
  if (isUnanswered) return strings('vorn.load_failed');
  return strings(isQuote ? 'vorn.error.no_quote' : 'vorn.error.other');
}

/**
 * Without `paid`, the message can name just the amount received.
 */
function describeShortfall({ paid, received }: VornShortfallError): string {
  const write = ({ raw, decimals, symbol }: VornAmount) => `${writeAmount(raw, decimals)} ${symbol}`;
  return paid
    ? strings('vorn.error.shortfall', { paid: write(paid), received: write(received) })
    : strings('vorn.error.too_little', { received: write(received) });
}
