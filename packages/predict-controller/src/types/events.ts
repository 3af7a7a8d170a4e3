import type { Side } from './account';

/** What became of money on its way, or of the order that it was to pay for. */
export type PredictTransactionStatusChange = {
  type: 'deposit' | 'depositAndOrder' | 'withdraw' | 'claim' | 'order';
  status: 'approved' | 'depositing' | 'confirmed' | 'failed' | 'rejected';
  senderAddress: string;
  /** Of the transaction that moves the money. */
  transactionId?: string;
  marketId?: string;
  /** Of an order: whether shares were bought or sold. */
  side?: Side;
  /** In dollars. */
  amount?: number;
  /** The money has arrived, and the order that it was for has failed. */
  isPostDepositOrderFailure?: boolean;
  /** Why an order has failed. Absent where nobody knows any more. */
  errorMessage?: string;
};
