import type { ActivityItem } from '@nembra/activity-formatting';
import { useMemo } from 'react';
import { useItemNft } from './useItemNft';
import { isOwnTransaction } from './useUnverifiedToken';

/**
 * Turns a sale that only its buyer reports into the payment that has arrived. The payment can be checked, but any
 * contract can announce that the account has sold something.
 */
export function useProvenSale(item: ActivityItem): ActivityItem {
  const isListed = useItemNft(item) !== undefined;
  return useMemo(() => {
    const { paymentToken, ...data } = item.data;
    if (item.type !== 'nftSell' || !paymentToken || isListed || isOwnTransaction(item)) return item;
    return { ...item, type: 'receive', data: { ...data, token: paymentToken, from: data.to, to: data.from } };
  }, [item, isListed]);
}
