import { toError } from '@nembra/primitives';
import type { VornPublicConfig } from '@nembra/vorn-protocol';
import {
  type VornEarningStep,
  VornPaymentError,
  VornTransactionPendingError,
  type VornTransferInformation,
  VornWalletContextChangedError,
} from '~/util/vorn/transactions';

/** Whether the transaction may still be confirmed. The wallet looks for it when it is back. */
export const isVornOutcomeOpen = (error: unknown): boolean =>
  error instanceof VornTransactionPendingError ||
  error instanceof VornWalletContextChangedError ||
  (error instanceof VornPaymentError && error.code === 'MISSING_TRANSACTION_HASH');

const isVornRejection = (error: unknown): boolean =>
  error instanceof VornPaymentError && error.code === 'USER_REJECTED';

/** Returns the error to show. Undefined if the outcome is still open, or if the user has refused. */
export const toShownError = (error: unknown): Error | undefined =>
  isVornOutcomeOpen(error) || isVornRejection(error) ? undefined : toError(error);

/** Describes a step with the programme's contracts for the confirmation. */
export const describeStep = (
  { vornToken: contractAddress, vornDecimals: decimals }: VornPublicConfig,
  step: VornEarningStep,
  vornRaw: bigint,
): VornTransferInformation => ({ amount: String(vornRaw), contractAddress, decimals, symbol: 'VORN', step });
