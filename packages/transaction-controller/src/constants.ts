import { TransactionStatus, TransactionType } from './types';

/**
 * The factor by which a replacement's fees exceed those of the replaced transaction. Screens show and check fees with
 * the same rates.
 */
export const CANCEL_RATE = 1.1;
export const SPEED_UP_RATE = 1.1;

export const FINAL_STATUSES: readonly TransactionStatus[] = [
  TransactionStatus.confirmed,
  TransactionStatus.failed,
  TransactionStatus.dropped,
  TransactionStatus.rejected,
  TransactionStatus.cancelled,
];

export function isFinalStatus(status: TransactionStatus): boolean {
  return FINAL_STATUSES.includes(status);
}

const ON_ITS_WAY: readonly TransactionStatus[] = [
  TransactionStatus.approved,
  TransactionStatus.signed,
  TransactionStatus.submitted,
];

/** Whether the user has confirmed the transaction, and neither the chain nor a failure has ended it yet. */
export function isOnItsWay(status: TransactionStatus): boolean {
  return ON_ITS_WAY.includes(status);
}

export const SWAP_TRANSACTION_TYPES: readonly TransactionType[] = [
  TransactionType.swap,
  TransactionType.swapApproval,
  TransactionType.swapAndSend,
];
