import { type Hex, isSameHex, ORIGIN_NEMBRA, rpcErrors } from '@nembra/primitives';
import { zeroAddress } from 'viem';
import { isBatchData } from '../eip7702/batchData';
import type { TransactionBatchRequest } from '../types';
import { normalizeTransactionParams, validateExternalRequest } from '../utils/params';

/** Fails with an error that a dapp may read when the calls cannot be a batch. */
export function validateBatchRequest({
  internalAccounts,
  isInternal,
  request: { authorizationList, from, origin, transactions },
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
  const calls = transactions.map(({ params }) => normalizeTransactionParams({ ...params, from }));
  // An upgraded account runs what it is told by itself: a page could hide a batch in one of the calls. Within a batch
  // the zero address stands for the account.
  const ownAccounts = [...internalAccounts, zeroAddress];
  const callsOwnAccount = calls.some(
    ({ to = zeroAddress, data }) => isBatchData(data) && ownAccounts.some((account) => isSameHex(account, to)),
  );
  if (callsOwnAccount) throw rpcErrors.invalidParams('Calls to internal accounts are not supported');
  for (const params of [{ from, authorizationList }, ...calls]) validateExternalRequest(params, origin);
}
