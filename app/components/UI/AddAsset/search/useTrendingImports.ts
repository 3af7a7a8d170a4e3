import { formatChainIdToCaip } from '@nembra/primitives';
import { useMemo } from 'react';
import { useTrendingTokens } from '~/components/UI/Trending';
import { convertTrendingAssetsToImporAssets, getTokenSearchRowKey, type ImportRecord } from './importRecords';

const MOST = 10;

/** Trending tokens on these chains, shown before the user types. The list includes the user's selected tokens. */
export function useTrendingImports(
  chainIds: readonly string[],
  selection: readonly ImportRecord[],
  isEnabled: boolean,
): ImportRecord[] {
  const caipChainIds = useMemo(() => chainIds.map(formatChainIdToCaip), [chainIds]);
  const { data } = useTrendingTokens({ chainIds: caipChainIds, isEnabled });
  return useMemo(() => {
    // Native coins are always in the list and need no import.
    const tokens = data.filter(({ assetId }) => !assetId.includes('/slip44:')).slice(0, MOST);
    const trending: ImportRecord[] = convertTrendingAssetsToImporAssets(tokens);
    const keys = new Set(trending.map(getTokenSearchRowKey));
    // A selected token keeps its row.
    return [...selection.filter((record) => !keys.has(getTokenSearchRowKey(record))), ...trending];
  }, [data, selection]);
}
