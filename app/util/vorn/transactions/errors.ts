import { isUserRejection, toErrorMessage } from '@nembra/primitives';
import { NoLongerDueError } from '@nembra/transaction-controller';

export type VornPaymentErrorCode =
  | 'USER_REJECTED'
  | 'INSUFFICIENT_GAS_BALANCE'
  | 'INSUFFICIENT_TOKEN_BALANCE'
  | 'INSUFFICIENT_ALLOWANCE'
  | 'RPC_UNAVAILABLE'
  | 'MISSING_TRANSACTION_HASH';

const MESSAGES: Record<VornPaymentErrorCode, string> = {
  USER_REJECTED: 'The wallet payment was cancelled',
  INSUFFICIENT_GAS_BALANCE: 'Insufficient native balance for network gas',
  INSUFFICIENT_TOKEN_BALANCE: 'Insufficient token balance for payment',
  INSUFFICIENT_ALLOWANCE: 'The VORN staking contract may not take the whole amount',
  RPC_UNAVAILABLE: 'Unable to check payment balances',
  MISSING_TRANSACTION_HASH: 'The wallet did not return a payment transaction hash',
};

export class VornPaymentError extends Error {
  override readonly name = 'VornPaymentError';

  constructor(
    readonly code: VornPaymentErrorCode,
    message = MESSAGES[code],
  ) {
    super(message);
  }
}

// The messages below must not match the patterns with which `normalizeVornPaymentError` detects a rejection or a lack
// of gas.

/** The transaction has failed. The hash is empty if it was never published. */
export class VornTransactionFailedError extends Error {
  override readonly name = 'VornTransactionFailedError';

  constructor(
    readonly transactionHash: string,
    message = 'The VORN transaction did not succeed',
  ) {
    super(message);
  }
}

/** The outcome is not known yet: keep the payment's record, and check it again later. */
export class VornTransactionPendingError extends Error {
  override readonly name = 'VornTransactionPendingError';

  constructor(readonly transactionHash?: string) {
    super('The VORN transaction has no outcome yet');
  }
}

/** The wallet, chain, session or action of a step is no longer the current one. */
export class VornWalletContextChangedError extends Error {
  override readonly name = 'VornWalletContextChangedError';

  constructor() {
    super('The VORN wallet context has changed');
  }
}

export type VornAmount = { raw: bigint; decimals: number; symbol: string };

/** The transaction is confirmed, but has delivered less than agreed. */
export class VornShortfallError extends Error {
  override readonly name = 'VornShortfallError';

  constructor(
    readonly transactionHash: string,
    readonly received: VornAmount,
    readonly paid?: VornAmount,
  ) {
    super('The VORN transaction has brought less than was agreed');
  }
}

/** Whether the payment was certainly not made: it was not sent, or it failed. At most its fee is lost. */
export const isVornPaymentUnsent = (error: unknown): boolean =>
  error instanceof VornTransactionFailedError ||
  error instanceof NoLongerDueError ||
  (error instanceof VornPaymentError && error.code !== 'MISSING_TRANSACTION_HASH');

/** A node's error message can have any length. */
const LONGEST_MESSAGE = 2000;

const REJECTION = /user (cancelled|canceled|denied|rejected)|rejected by (the )?user/i;
const LACK_OF_GAS =
  /insufficient funds for gas|insufficient.*gas|gas required exceeds allowance|intrinsic transaction cost/i;

/** Converts a user's rejection and a lack of gas to a `VornPaymentError` with a code, whatever their source. */
export function normalizeVornPaymentError(error: unknown): Error {
  if (error instanceof VornPaymentError) return error;
  const message = error instanceof Error || typeof error === 'string' ? toErrorMessage(error) : '';
  const readable = message.slice(0, LONGEST_MESSAGE);
  if (isUserRejection(error) || REJECTION.test(readable)) return new VornPaymentError('USER_REJECTED');
  if (LACK_OF_GAS.test(readable)) return new VornPaymentError('INSUFFICIENT_GAS_BALANCE');
  return error instanceof Error ? error : new Error(message || String(error));
}
