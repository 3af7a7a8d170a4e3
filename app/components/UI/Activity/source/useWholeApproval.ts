import { type ActivityItem, withApprovalCall } from '@nembra/activity-formatting';
import { getHexEvmChainId, type Hex, isObject } from '@nembra/primitives';
import { skipToken, useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { getProviderByChainId } from '~/util/networks';

/** Adds the spender and the amount to an approval made elsewhere, by reading the transaction itself. */
export function useWholeApproval(item: ActivityItem): ActivityItem {
  const { type, status, hash, chainId, data } = item;
  const isPartial = type === 'approveSpendingCap' && status === 'success' && hash !== undefined && !data.to;
  const { data: call } = useQuery({
    queryKey: ['activity', 'approval', chainId, hash],
    queryFn: isPartial ? () => readCall(chainId, hash) : skipToken,
    staleTime: Number.POSITIVE_INFINITY,
    retry: false,
  });
  return useMemo(() => (call ? withApprovalCall(item, call) : item), [item, call]);
}

async function readCall(caipChainId: ActivityItem['chainId'], hash: string) {
  const chainId = getHexEvmChainId(caipChainId);
  const provider = chainId && getProviderByChainId(chainId);
  const transaction = await provider?.request({ method: 'eth_getTransactionByHash', params: [hash] });
  // A node may not know the transaction yet, so throw: only an answer is cached.
  if (!isObject(transaction)) throw new Error('The transaction could not be read');
  const { from, to, input, value } = transaction;
  const isWhole = [from, to, input, value].every((text) => typeof text === 'string' && /^0x[\da-f]*$/i.test(text));
  return isWhole ? { from: from as Hex, to: to as Hex, data: input as Hex, value: value as Hex } : null;
}
