import { getChainIdOfAsset } from '@nembra/primitives';
import { getHumanReadableTokenAmount } from './amounts';
import { isNativeAssetId } from './knownTokens';
import type { ActivityItem, ActivityTokenAmount, LocalTransactionGroup } from './types';

export function activityMatchesAssetId(item: ActivityItem, assetId: string): boolean {
  // Compare the chain too: coins of chains that the user has added have no standard asset id.
  const isCoin = isNativeAssetId(assetId) && getChainIdOfAsset(assetId) === item.chainId;
  return getActivityTokens(item).some((token) =>
    isCoin ? isNativeAssetId(token.assetId) : token.assetId?.toLowerCase() === assetId.toLowerCase(),
  );
}

export function getActivityTokens({ data }: ActivityItem): ActivityTokenAmount[] {
  return [data.sourceToken, ...(data.soldTokens ?? []), data.destinationToken, data.token, data.paymentToken].filter(
    (token) => token !== undefined,
  );
}

/** The token that an item is about. */
export function getMainToken({ data }: ActivityItem): ActivityTokenAmount | undefined {
  return data.token ?? data.destinationToken ?? data.sourceToken;
}

/** The addresses of sender and recipient; empty texts if there are none. */
export function getActivityFromTo({ raw, data, type }: ActivityItem): { from: string; to: string } {
  const source =
    raw?.type === 'localTransaction'
      ? raw.data.initialTransaction.txParams
      : raw?.type === 'apiEvmTransaction'
        ? raw.data
        : undefined;
  // A payment without a recipient has several, and what its transaction calls is none of them.
  const to = data.to ?? (type === 'send' ? undefined : source?.to);
  return { from: data.from ?? source?.from ?? '', to: to ?? '' };
}

/** The wallet's own records of an item. */
export function getLocalGroup({ raw }: ActivityItem): LocalTransactionGroup | undefined {
  return raw?.type === 'localTransaction' ? raw.data : undefined;
}

/** Whether the transaction was sent but no node has confirmed to have it. */
export function isUnacknowledged(item: ActivityItem): boolean {
  return item.status === 'pending' && getLocalGroup(item)?.primaryTransaction.isUnacknowledged === true;
}

/** The main amount of an item, in whole units with its symbol. */
export function getActivityValue({ data }: ActivityItem): string | undefined {
  const token = [data.token, data.destinationToken, data.sourceToken].find((candidate) => candidate?.symbol);
  const amount = getHumanReadableTokenAmount(token);
  return amount === undefined ? token?.symbol : `${amount} ${token?.symbol}`;
}
