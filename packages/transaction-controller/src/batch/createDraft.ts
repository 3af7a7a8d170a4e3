import { type TransactionMeta, type TransactionParams, TransactionStatus } from '../types';
import { getChainId } from '../utils/network';
import type { BatchContext } from './types';

/** Builds a record, which is never stored, for estimates of a batch's call. */
export function createDraft(params: Partial<TransactionParams>, { messenger, request }: BatchContext): TransactionMeta {
  const { from, isInternal, networkClientId, origin } = request;
  return {
    id: '',
    chainId: getChainId({ messenger, networkClientId }),
    isInternal,
    networkClientId,
    origin,
    status: TransactionStatus.unapproved,
    time: Date.now(),
    txParams: { ...params, from },
  };
}
