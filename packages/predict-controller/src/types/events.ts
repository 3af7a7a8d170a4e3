import type { TransactionError } from '@nembra/transaction-controller';
import type { Side } from './account';

/** A new status of a deposit, withdrawal or claim, or of an order. */
export type PredictTransactionStatusChange = {
  type: 'deposit' | 'depositAndOrder' | 'withdraw' | 'claim' | 'order';
  status: 'approved' | 'depositing' | 'confirmed' | 'failed' | 'rejected';
  senderAddress: string;
  /** The id of the transaction that moves the money. */
  transactionId?: string;
  marketId?: string;
  /** Whether an order bought or sold shares. */
  side?: Side;
  /** In dollars. */
  amount?: number;
  /** True when the deposit has arrived, but its order failed. */
  isPostDepositOrderFailure?: boolean;
  /** Why an order failed. Absent when the reason is unknown. */
  errorMessage?: string;
  /** Why a deposit, withdrawal or claim failed. The money may have left all the same. */
  transactionError?: TransactionError;
};
