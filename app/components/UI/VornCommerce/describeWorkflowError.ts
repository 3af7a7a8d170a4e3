import { formatTokenQuantity } from '@nembra/primitives';
import { describeVornError } from '~/components/UI/VornProgramme';
import { isVornRefusal, type VornWorkflowAction } from '~/core/VornWorkflows';
import { locale, strings, type TextKey } from '~/locales/i18n';
import { formatVornRawAmount } from '~/util/vorn';

/** User messages for the fixed error messages of the workflows. */
const KEY_BY_MESSAGE: Readonly<Record<string, TextKey | undefined>> = {
  'VORN wallet data are unavailable': 'vorn.load_failed',
  'VORN orders are paused': 'vorn.error.paused',
  'VORN order payment mode is unavailable': 'vorn.error.paused',
  'VORN claims are paused': 'vorn.error.paused',
  'VORN redemptions are paused': 'vorn.error.paused',
  'An active settlement must finish before a new order': 'ecosystem.error.busy',
  'An active settlement must finish before a new redemption': 'ecosystem.error.busy',
  'The current VORN payment must be recovered before clearing': 'ecosystem.error.payment_under_way',
  'The current signed redemption must be recovered before changing amount': 'ecosystem.error.signed',
  'The current order has been paid': 'ecosystem.error.payment_under_way',
  'The current VORN release is still processing': 'ecosystem.error.release_under_way',
  'The current VORN claim is still processing': 'ecosystem.error.claim_under_way',
  'Release amount exceeds available VORN rights': 'vorn.error.balance',
  'Claim amount exceeds available points': 'vorn.error.balance',
  'VORN order quote has expired': 'vorn.error.quote_expired',
  'VORN claim quote has expired': 'vorn.error.quote_expired',
  'VORN redemption quote has expired': 'vorn.error.quote_expired',
  'VORN redemption preparation changed its snapshot': 'ecosystem.error.terms',
  'The VORN service has not answered in time': 'ecosystem.error.timeout',
};

/** User message for an error of a workflow, and of the action that has failed. */
export function describeWorkflowError(error: Error, action?: VornWorkflowAction): string {
  const isQuote = action?.startsWith('quote-') ?? false;
  const { minimumUsdtRaw, decimals } = error as { minimumUsdtRaw?: string; decimals?: number };
  if (minimumUsdtRaw !== undefined && decimals !== undefined) {
    const amount = formatTokenQuantity(formatVornRawAmount(minimumUsdtRaw, decimals), locale, 6);
    return strings('ecosystem.error.minimum', { amount });
  }
  const key = KEY_BY_MESSAGE[error.message] ?? (isOnOtherTerms(error) ? 'ecosystem.error.terms' : undefined);
  if (key) return strings(key);
  if (error.name === 'VornTransactionFailedError') return strings('ecosystem.error.payment_failed');
  const { code, errorCode, status } = error as { code?: unknown; errorCode?: unknown; status?: unknown };
  // The failed step may have been a payment, so the message must not claim anything about the money.
  return isQuote || code || errorCode || status === 401 || isVornRefusal(error)
    ? describeVornError(error, { isQuote })
    : strings('ecosystem.error.other');
}

/** Whether an address, amount or contract differs from what was agreed. A mere price change has an error code. */
const isOnOtherTerms = (error: Error) =>
  error.message.includes('does not match') && !('code' in error) && !(error as { errorCode?: string }).errorCode;
