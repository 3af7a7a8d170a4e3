import { hasTransactionType, type TransactionMeta, TransactionType } from '@nembra/transaction-controller';

/** The transaction types that can be paid with another token. */
export const QX_PAY_TRANSACTION_TYPES: readonly TransactionType[] = [
  TransactionType.auxiliaryFunds,
  TransactionType.kusdConversion,
  TransactionType.moneyAccountDeposit,
  TransactionType.moneyAccountWithdraw,
  TransactionType.perpsDeposit,
  TransactionType.perpsDepositAndOrder,
  TransactionType.perpsWithdraw,
  TransactionType.predictDeposit,
  TransactionType.predictDepositAndOrder,
  TransactionType.predictWithdraw,
];

/** Withdrawals, which can be paid out in another token. */
const WITHDRAW_TYPES: readonly TransactionType[] = [
  TransactionType.moneyAccountWithdraw,
  TransactionType.perpsWithdraw,
  TransactionType.predictWithdraw,
];

type Typed = Pick<TransactionMeta, 'type' | 'nestedTransactions'> | undefined;

/** The first of the given types that the transaction or one of its nested calls has. */
export function resolveTransactionType(
  transaction: Typed,
  types: readonly TransactionType[],
): TransactionType | undefined {
  const calls = [transaction, ...(transaction?.nestedTransactions ?? [])];
  return types.find((type) => calls.some((call) => hasTransactionType(call, [type])));
}

export const getPayTransactionType = (transaction: Typed) =>
  resolveTransactionType(transaction, QX_PAY_TRANSACTION_TYPES);

/** The type under which flags list a transaction: its pay type, else its own type. */
export const getTransactionType = (transaction: Typed) => getPayTransactionType(transaction) ?? transaction?.type;

export const getPostQuoteTransactionType = (transaction: Typed) => resolveTransactionType(transaction, WITHDRAW_TYPES);

export const isTransactionPayWithdraw = (transaction: Typed) => getPostQuoteTransactionType(transaction) !== undefined;
