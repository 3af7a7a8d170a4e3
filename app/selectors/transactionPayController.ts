import type {
  TransactionPayControllerState,
  TransactionPayData,
  TransactionPayQuote,
} from '@nembra/transaction-pay-controller';
import type { RootState } from '~/store/types';

const NO_DATA: TransactionPayControllerState['transactionData'] = Object.freeze({});
const NO_QUOTES: TransactionPayQuote[] = [];

const selectTransactionData = (state: RootState) =>
  (state.engine.backgroundState as { TransactionPayController?: TransactionPayControllerState })
    .TransactionPayController?.transactionData ?? NO_DATA;

/** The payment data of a transaction; undefined if it requires no tokens. */
export const selectTransactionPayDataById = (
  state: RootState,
  transactionId: string | undefined,
): TransactionPayData | undefined =>
  transactionId === undefined ? undefined : selectTransactionData(state)[transactionId];

export const selectTransactionPayQuotesByTransactionId = (state: RootState, transactionId: string | undefined) =>
  selectTransactionPayDataById(state, transactionId)?.quotes ?? NO_QUOTES;

/** The account that pays in place of the transaction's sender. */
export const selectAccountOverrideByTransactionId = (state: RootState, transactionId: string | undefined) =>
  selectTransactionPayDataById(state, transactionId)?.accountOverride;

/** Whether a pay service executes the transaction, so that the account needs no native coin on its chain. */
export function selectIsPaidByProvider(state: RootState, transactionId: string | undefined): boolean {
  const { sourceAmounts = [], fiatPayment } = selectTransactionPayDataById(state, transactionId) ?? {};
  return sourceAmounts.length > 0 || fiatPayment?.selectedPaymentMethodId !== undefined;
}
