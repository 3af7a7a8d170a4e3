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

// The messages below hold none of the words by which `normalizeVornPaymentError` knows a rejection or a lack of coins.

/** The transaction has ended without its effect. The hash is empty where it was never published. */
export class VornTransactionFailedError extends Error {
  override readonly name = 'VornTransactionFailedError';

  constructor(
    readonly transactionHash: string,
    message = 'The VORN transaction did not succeed',
  ) {
    super(message);
  }
}

/** The outcome is not known yet: what is known of the payment has to be kept, and looked at again. */
export class VornTransactionPendingError extends Error {
  override readonly name = 'VornTransactionPendingError';

  constructor(readonly transactionHash?: string) {
    super('The VORN transaction has no outcome yet');
  }
}

/** The wallet, the chain, the session or the action that a step belongs to is no longer the current one. */
export class VornWalletContextChangedError extends Error {
  override readonly name = 'VornWalletContextChangedError';

  constructor() {
    super('The VORN wallet context has changed');
  }
}

export type VornAmount = { raw: bigint; decimals: number; symbol: string };

/** The transaction is in the chain, and has brought less than was agreed. */
export class VornShortfallError extends Error {
  override readonly name = 'VornShortfallError';

  constructor(
    readonly transactionHash: string,
    readonly received: VornAmount,
    /** What has left the wallet for it. */
    readonly paid?: VornAmount,
  ) {
    super('The VORN transaction has brought less than was agreed');
  }
}

/** Whether the payment has surely cost nothing but its fee: it was not sent, or has come to nothing. */
export const isVornPaymentUnsent = (error: unknown): boolean =>
  error instanceof VornTransactionFailedError ||
  error instanceof NoLongerDueError ||
  (error instanceof VornPaymentError && error.code !== 'MISSING_TRANSACTION_HASH');

/** A node's error can be as long as it likes. */
const LONGEST_MESSAGE = 2000;

const REJECTION = /user (cancelled|canceled|denied|rejected)|rejected by (the )?user/i;
const LACK_OF_GAS =
  /insufficient funds for gas|insufficient.*gas|gas required exceeds allowance|intrinsic transaction cost/i;

/** Makes a rejection and a lack of coins for the fee known by their code, whoever has reported them. */
export function normalizeVornPaymentError(error: unknown): Error {
  if (error instanceof VornPaymentError) return error;
  const message = error instanceof Error || typeof error === 'string' ? toErrorMessage(error) : '';
  const readable = message.slice(0, LONGEST_MESSAGE);
  if (isUserRejection(error) || REJECTION.test(readable)) return new VornPaymentError('USER_REJECTED');
  if (LACK_OF_GAS.test(readable)) return new VornPaymentError('INSUFFICIENT_GAS_BALANCE');
  return error instanceof Error ? error : new Error(message || String(error));
}
