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

// Where an area joins whose payments need more than their own data tells. One line each.

/** What a type of transaction needs, or delivers, where that is not what its token transfers send. */
const AMOUNT_DATA: Partial<Record<TransactionType, (transaction: TransactionMeta) => AmountData | undefined>> = {
  [TransactionType.moneyAccountDeposit]: (transaction) => readMoneyDeposit(transaction),
};

type OverrideSource = {
  /** The calls that take a payment out of the source, or bring it in. */
  getCalls: (
    request: PaymentOverrideRequest,
    messenger: DelegationTransactionMessenger,
  ) => Promise<PaymentOverrideData>;
  /** All that can be spent at once, in smallest units. */
  findMaximum?: () => string | undefined;
};

/** The special sources of funds. */
const OVERRIDE_SOURCES: Partial<Record<PaymentOverride, OverrideSource>> = {
  [PaymentOverride.MoneyAccount]: {
    getCalls: (...request) => getMoneyAccountCalls(...request),
    findMaximum: () => findMoneyAccountMaximum(),
  },
};

/** The wallets from which prediction markets pay. */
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
