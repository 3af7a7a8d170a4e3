import { formatChainIdToCaip } from '@nembra/primitives';
import { useMemo } from 'react';
import { useTrendingTokens } from '~/components/UI/Trending';
import { convertTrendingAssetsToImporAssets, getTokenSearchRowKey, type ImportRecord } from './importRecords';

const MOST = 10;

/** What is much traded on these chains, for whoever has not typed yet. What they have ticked stands there as well. */
export function useTrendingImports(
  chainIds: readonly string[],
  selection: readonly ImportRecord[],
  isEnabled: boolean,
): ImportRecord[] {
  const caipChainIds = useMemo(() => chainIds.map(formatChainIdToCaip), [chainIds]);
  const { data } = useTrendingTokens({ chainIds: caipChainIds, isEnabled });
  return useMemo(() => {
    // Coins are always there.
    const tokens = data.filter(({ assetId }) => !assetId.includes('/slip44:')).slice(0, MOST);
    const trending: ImportRecord[] = convertTrendingAssetsToImporAssets(tokens);
    const keys = new Set(trending.map(getTokenSearchRowKey));
    // A row that is ticked stays where it is.
    return [...selection.filter((record) => !keys.has(getTokenSearchRowKey(record))), ...trending];
  }, [data, selection]);
}
