import { type TransactionMeta, TransactionStatus, TransactionType } from '@nembra/transaction-controller';

type AnyType = string | undefined;

const TRADES: AnyType[] = [TransactionType.swap, TransactionType.bridge];
const APPROVALS: AnyType[] = [TransactionType.swapApproval, TransactionType.bridgeApproval];

export const isTradeTx = (type: AnyType): boolean => TRADES.includes(type);
export const isApprovalTx = (type: AnyType): boolean => APPROVALS.includes(type);
/** Whether only swaps and bridges use this type. */
export const isCrossChainTx = (type: AnyType): boolean => isTradeTx(type) || isApprovalTx(type);

/** Whether several calls run as one transaction. */
export const is7702Tx = ({ type, nestedTransactions }: TransactionMeta): boolean =>
  type === TransactionType.batch || Boolean(nestedTransactions?.length);

export const hasNestedSwapTransactions = ({ nestedTransactions = [] }: TransactionMeta): boolean =>
  nestedTransactions.some(({ type }) => type === TransactionType.swap);

const ENDED_WITHOUT_EFFECT: string[] = [
  TransactionStatus.failed,
  TransactionStatus.dropped,
  TransactionStatus.rejected,
];
export const hasEndedWithoutEffect = ({ status }: TransactionMeta): boolean => ENDED_WITHOUT_EFFECT.includes(status);
