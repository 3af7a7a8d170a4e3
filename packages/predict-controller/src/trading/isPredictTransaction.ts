import type { TransactionMeta } from '@nembra/transaction-controller';

/** Whether it moves money of a trading wallet. Its payment's own steps do not count. */
export const isPredictTransaction = ({ nestedTransactions = [], paysFor, type }: TransactionMeta): boolean =>
  !paysFor && [type, ...nestedTransactions.map((call) => call.type)].some((one) => one?.startsWith('predict'));
