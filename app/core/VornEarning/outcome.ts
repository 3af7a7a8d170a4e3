import { toError } from '@nembra/primitives';
import type { VornPublicConfig } from '@nembra/vorn-protocol';
import {
  type VornEarningStep,
  VornPaymentError,
  VornTransactionPendingError,
  type VornTransferInformation,
  VornWalletContextChangedError,
} from '~/util/vorn/transactions';

/** Whether something may still come of the transaction. Once the wallet is back, it is looked for. */
export const isVornOutcomeOpen = (error: unknown): boolean =>
  error instanceof VornTransactionPendingError ||
  error instanceof VornWalletContextChangedError ||
  (error instanceof VornPaymentError && error.code === 'MISSING_TRANSACTION_HASH');

const isVornRejection = (error: unknown): boolean =>
  error instanceof VornPaymentError && error.code === 'USER_REJECTED';

/** What the user has to be told; nothing for what is still open, and for their own "no". */
export const toShownError = (error: unknown): Error | undefined =>
  isVornOutcomeOpen(error) || isVornRejection(error) ? undefined : toError(error);

/** What the confirmation says of a step with the programme's contracts. */
export const describeStep = (
  { vornToken: contractAddress, vornDecimals: decimals }: VornPublicConfig,
  step: VornEarningStep,
  vornRaw: bigint,
): VornTransferInformation => ({ amount: String(vornRaw), contractAddress, decimals, symbol: 'VORN', step });
