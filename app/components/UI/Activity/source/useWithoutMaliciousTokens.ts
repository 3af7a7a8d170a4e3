import type { ActivityItem } from '@nembra/activity-formatting';
import type { CaipAssetType } from '@nembra/primitives';
import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { HOUR } from '~/constants/time';
import { EngineHolder } from '~/core/Engine/holder';

/** Leaves out malicious tokens that the account has received. Its own transactions with such tokens stay. */
export function useWithoutMaliciousTokens(items: readonly ActivityItem[]): readonly ActivityItem[] {
  const tokens = useMemo(() => [...new Set(items.flatMap((item) => getReceivedToken(item) ?? []))].sort(), [items]);
  const { data: verdicts } = useQuery({
    queryKey: ['activity', 'tokenScan', ...tokens],
    queryFn: () => EngineHolder.context.PhishingController.bulkScanTokens(tokens),
    enabled: tokens.length > 0,
    staleTime: HOUR,
    // Known malicious tokens stay hidden while those of the next page are checked.
    placeholderData: keepPreviousData,
  });
  return useMemo(() => {
    const isBait = (item: ActivityItem) => {
      const token = getReceivedToken(item);
      return token !== undefined && verdicts?.[token]?.resultType === 'Malicious';
    };
    return items.some(isBait) ? items.filter((item) => !isBait(item)) : items;
  }, [items, verdicts]);
}

function getReceivedToken({ type, data }: ActivityItem): CaipAssetType | undefined {
  const { assetId } = data.token ?? {};
  return type === 'receive' && assetId?.includes('/token:') ? (assetId as CaipAssetType) : undefined;
}
