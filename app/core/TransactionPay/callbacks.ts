import { createPolymarketCallbacks as createCallbacksOfPredictions } from '@nembra/predict-controller';
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import {
  type AmountData,
  PaymentOverride,
  type PaymentOverrideData,
  type PaymentOverrideRequest,
  type PolymarketCallbacks,
  type TransactionPayControllerOptions,
} from '@nembra/transaction-pay-controller';
import { findMoneyAccountMaximum, getMoneyAccountCalls, readMoneyDeposit } from '~/core/MoneyAccount';
import type { DelegationTransactionMessenger } from '~/core/RelayedPayments';

// The features whose payments need more than the transaction's own data. Add one entry for each.

/** By type of transaction, what it needs or delivers, if that differs from the amounts of its token transfers. */
const AMOUNT_DATA: Partial<Record<TransactionType, (transaction: TransactionMeta) => AmountData | undefined>> = {
  [TransactionType.moneyAccountDeposit]: (transaction) => readMoneyDeposit(transaction),
};

type OverrideSource = {
  /** Returns the calls that take a payment out of this source, or bring it in. */
  getCalls: (
    request: PaymentOverrideRequest,
    messenger: DelegationTransactionMessenger,
  ) => Promise<PaymentOverrideData>;
  /** Returns the most that can be spent at once, in the smallest unit. */
  findMaximum?: () => string | undefined;
};

/** The special sources of funds. */
const OVERRIDE_SOURCES: Partial<Record<PaymentOverride, OverrideSource>> = {
  [PaymentOverride.MoneyAccount]: {
    getCalls: (...request) => getMoneyAccountCalls(...request),
    findMaximum: () => findMoneyAccountMaximum(),
  },
};

/** Gives the pay controller access to the wallets that pay for prediction markets. */
export const createPolymarketCallbacks = (messenger: DelegationTransactionMessenger): PolymarketCallbacks =>
  createCallbacksOfPredictions({
    signTypedMessage: (message, version) => messenger.call('KeyringController:signTypedMessage', message, version),
    signPersonalMessage: (message) => messenger.call('KeyringController:signPersonalMessage', message),
  });

export function getAmountData(transaction: TransactionMeta): AmountData | undefined {
  const types = [transaction, ...(transaction.nestedTransactions ?? [])].map(({ type }) => type);
  const type = types.find((one) => one && AMOUNT_DATA[one]);
  return type && AMOUNT_DATA[type]?.(transaction);
}

export async function getPaymentOverrideData(
  request: PaymentOverrideRequest,
  messenger: DelegationTransactionMessenger,
): Promise<PaymentOverrideData> {
  const { paymentOverride } = request.transactionData;
  const source = paymentOverride && OVERRIDE_SOURCES[paymentOverride];
  return source ? source.getCalls(request, messenger) : { calls: [] };
}

export const resolveSourceAmount: NonNullable<TransactionPayControllerOptions['resolveSourceAmount']> = ({
  isMaxAmount,
  paymentOverride,
}) => {
  const maximum = isMaxAmount && paymentOverride ? OVERRIDE_SOURCES[paymentOverride]?.findMaximum?.() : undefined;
  return maximum ? { sourceAmountRaw: maximum } : undefined;
};
