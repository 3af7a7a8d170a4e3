import type { TransactionMeta } from '@nembra/transaction-controller';
import {
  hasPayType,
  isNoOpQuote,
  PAY_TOKEN_REQUIRED_TRANSACTION_TYPES,
  QUOTE_REQUIRED_TRANSACTION_TYPES,
  type TransactionPayData,
} from '@nembra/transaction-pay-controller';
import { selectPayQuoteConfig } from '~/selectors/featureFlagController/pay';
import type { RootState } from '~/store/types';
import { getPostQuoteTransactionType } from '~/util/pay';
import type { PublishHooksMessenger } from './types';

/** Throws for a transaction that has to be paid by other means and has no quote for that. */
export function validateRequiredQuote(
  transactionMeta: TransactionMeta,
  messenger: PublishHooksMessenger,
  state: RootState,
) {
  // A transaction that pays for another one needs no payment of its own.
  if (transactionMeta.paysFor) return;
  const needsQuote = hasPayType(transactionMeta, QUOTE_REQUIRED_TRANSACTION_TYPES);
  const needsPayToken = hasPayType(transactionMeta, PAY_TOKEN_REQUIRED_TRANSACTION_TYPES);
  const postQuoteType = getPostQuoteTransactionType(transactionMeta);
  const isPostQuote = postQuoteType !== undefined && selectPayQuoteConfig(state, postQuoteType).enabled === true;
  if (hasPayQuotes(transactionMeta, messenger)) return;
  const payData = messenger.call('TransactionPayController:getState').transactionData[transactionMeta.id];
  const isReady = needsPayToken
    ? isPayTokenSubmitReady(payData)
    : !needsQuote && (!isPostQuote || !payData || !hasSourceAmounts(payData));
  // This holds for every type, because the user was shown that another token pays.
  if (!isReady || hasSourceAmounts(payData) || payData?.isUnpriced)
    throw new Error('Nembra Pay: Cannot submit without quote');
}

/** Whether the account itself has what the transaction needs, so that no quote is needed. */
export function isPayTokenSubmitReady(payData: TransactionPayData | undefined): boolean {
  return !hasSourceAmounts(payData) && !payData?.fiatPayment.selectedPaymentMethodId;
}

const hasSourceAmounts = (payData: TransactionPayData | undefined) => Boolean(payData?.sourceAmounts?.length);

/** Whether other transactions or services pay for this one. */
export function hasPayQuotes({ id }: TransactionMeta, messenger: PublishHooksMessenger): boolean {
  const { transactionData } = messenger.call('TransactionPayController:getState');
  return Boolean(transactionData[id]?.quotes?.some((quote) => !isNoOpQuote(quote)));
}
