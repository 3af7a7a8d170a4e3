import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { PERPS_DEPOSIT_TYPES } from '../constants';
import { getEffectiveTransactionType } from '../utils/paidCalls';

/** The type shown for the deposit to a provider, by the type of the transaction that it pays for. */
export const RELAY_DEPOSIT_TYPES: Readonly<Partial<Record<TransactionType, TransactionType>>> = {
  [TransactionType.kusdConversion]: TransactionType.kusdRelayDeposit,
  [TransactionType.predictDeposit]: TransactionType.predictRelayDeposit,
  ...Object.fromEntries(PERPS_DEPOSIT_TYPES.map((type) => [type, TransactionType.perpsRelayDeposit])),
};

export function getRelayDepositType(
  transaction: Pick<TransactionMeta, 'nestedTransactions' | 'type'>,
): TransactionType | undefined {
  const type = getEffectiveTransactionType(transaction);
  return type && (RELAY_DEPOSIT_TYPES[type] ?? type);
}
