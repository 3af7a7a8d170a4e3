import { type ActivityItem, getLocalGroup } from '@nembra/activity-formatting';
import { toEvmCaipChainId } from '@nembra/primitives';
import type { NembraPay } from '@nembra/transaction-controller';
import { useSelector } from 'react-redux';
import { selectTransactionMetadataByHash } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';

/** The payment data of an item that was paid with another token or from another chain. */
export function useActivityPayMetadata(item: ActivityItem): NembraPay | undefined {
  const { chainId, hash } = item;
  const ofRecord = useSelector((state: RootState) => {
    const record = hash ? selectTransactionMetadataByHash(state, hash) : undefined;
    return record && toEvmCaipChainId(record.chainId) === chainId ? record.nembraPay : undefined;
  });
  return getLocalGroup(item)?.primaryTransaction.nembraPay ?? ofRecord;
}

/**
 * Like `useActivityPayMetadata`, but only if the amount paid is known: a payment in the same token notes zeros, and one
 * that has failed before anything was sent has only a quote.
 */
export function useActivityPayFiat(item: ActivityItem): NembraPay | undefined {
  const pay = useActivityPayMetadata(item);
  const hasFailed = item.status === 'failed' || item.status === 'cancelled';
  if (hasFailed && !getLocalGroup(item)?.primaryTransaction.requiredTransactionIds?.length) return undefined;
  return [pay?.networkFeeFiat, pay?.bridgeFeeFiat, pay?.totalFiat].some(Number) ? pay : undefined;
}
