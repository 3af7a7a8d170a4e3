import { type Hex, isHex, isSameHex, ORIGIN_NEMBRA, rpcErrors } from '@nembra/primitives';
import { zeroAddress } from 'viem';
import { isBatchData } from '../eip7702/batchData';
import type { BatchCall, TransactionBatchRequest, TransactionParams } from '../types';
import { normalizeTransactionParams, validateExternalRequest, validateTransactionParams } from '../utils/params';

const CALL_FIELDS = ['to', 'data', 'value', 'gas', 'maxFeePerGas', 'maxPriorityFeePerGas'] as const;

/**
 * Makes the single copy of a request that is shown, simulated and signed. Throws an error that a dapp may read when
 * the calls cannot form a batch.
 */
export function readBatchRequest({
  internalAccounts,
  request,
  sizeLimit,
}: {
  internalAccounts: Hex[];
  request: TransactionBatchRequest;
  sizeLimit: number;
}): TransactionBatchRequest {
  const { authorizationList, batchId, isInternal, origin, transactions } = request;
  const isExternal = !isInternal && origin && origin !== ORIGIN_NEMBRA;
  if (transactions.length === 0) throw rpcErrors.invalidParams('A batch needs at least one call');
  if (isExternal && transactions.length > sizeLimit) {
    throw rpcErrors.invalidParams(`Batch size cannot exceed ${sizeLimit}. got: ${transactions.length}`);
  }
  if (batchId !== undefined && !isHex(batchId)) throw rpcErrors.invalidParams('The id of a batch is hexadecimal');

  const sender = normalizeTransactionParams({ from: request.from, authorizationList });
  const calls = transactions.map(({ params }) => normalizeTransactionParams({ ...params, from: sender.from }));
  if (isExternal) {
    if (calls.some((call) => hidesBatch(call, internalAccounts))) {
      throw rpcErrors.invalidParams('Calls to internal accounts are not supported');
    }
    for (const params of [sender, ...calls]) validateExternalRequest(params, origin);
  }
  for (const params of calls) validateTransactionParams(params);
  return {
    ...request,
    authorizationList: sender.authorizationList,
    from: sender.from,
    transactions: transactions.map((call, index) => ({ ...call, params: toCallParams(calls[index]!) })),
  };
}

/** An upgraded account runs calls that it sends to itself. Within a batch the zero address stands for the account. */
function hidesBatch({ to = zeroAddress, data }: TransactionParams, internalAccounts: Hex[]): boolean {
  return isBatchData(data) && [...internalAccounts, zeroAddress].some((account) => isSameHex(account, to));
}

/** Drops all other fields, such as a nonce, which would be signed without being shown. */
function toCallParams(params: TransactionParams): BatchCall['params'] {
  return Object.fromEntries(CALL_FIELDS.filter((key) => params[key] !== undefined).map((key) => [key, params[key]]));
}
