import { type Hex, isSameHex, ORIGIN_NEMBRA, rpcErrors } from '@nembra/primitives';
import type { TransactionBatchRequest } from '../types';

/** Fails with an error that a dapp may read when the calls cannot be a batch. */
export function validateBatchRequest({
  internalAccounts,
  isInternal,
  request: { origin, transactions },
  sizeLimit,
}: {
  internalAccounts: Hex[];
  isInternal: boolean | undefined;
  request: TransactionBatchRequest;
  sizeLimit: number;
}): void {
  if (transactions.length === 0) throw rpcErrors.invalidParams('A batch needs at least one call');
  if (isInternal || !origin || origin === ORIGIN_NEMBRA) return;
  if (transactions.length > sizeLimit) {
    throw rpcErrors.invalidParams(`Batch size cannot exceed ${sizeLimit}. got: ${transactions.length}`);
  }
  // A page that calls the user's own account could have the upgraded account act for it.
  const isOwnAccount = (address: Hex | undefined) => internalAccounts.some((account) => isSameHex(account, address));
  const callsOwnAccount = transactions.some(({ params: { to, data } }) => (data?.length ?? 0) > 2 && isOwnAccount(to));
  if (callsOwnAccount) throw rpcErrors.invalidParams('Calls to internal accounts are not supported');
}
