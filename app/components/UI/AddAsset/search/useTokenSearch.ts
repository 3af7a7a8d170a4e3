import { formatChainIdToCaip, isNonEvmChainId, resemblesAddress } from '@nembra/primitives';
import { useQuery } from '@tanstack/react-query';
import { useEffect, useMemo, useState } from 'react';
import { useSelector } from 'react-redux';
import { apiClient } from '~/core/apiClient';
import { selectIsOffline } from '~/selectors/connectivityController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { convertTrendingAssetsToImporAssets, getTokenSearchRowKey, type ImportRecord } from './importRecords';

export type TokenSearch = {
  /** idle: there is nothing to search for. off: outside services are switched off. */
  status: 'idle' | 'off' | 'loading' | 'failed' | 'done';
  results: ImportRecord[];
  retry: () => void;
};

const TYPING_PAUSE_MS = 250;

/** Searches the token service on these chains for a name, a symbol or an address. */
export function useTokenSearch(typed: string, chainIds: readonly string[]): TokenSearch {
  const isAllowed = useSelector(selectBasicFunctionalityEnabled);
  const isOffline = useSelector(selectIsOffline);
  const text = typed.trim();
  const [asked, setAsked] = useState(text);
  useEffect(() => {
    const timer = setTimeout(() => setAsked(text), TYPING_PAUSE_MS);
    return () => clearTimeout(timer);
  }, [text]);

  const { data, isError, isFetching, refetch } = useQuery(
    apiClient.token.getSearchTokensQueryOptions(chainIds.map(formatChainIdToCaip), asked, {
      enabled: isAllowed && !isOffline && asked !== '',
      retry: false,
    }),
  );
  const results = useMemo(() => {
    const records = convertTrendingAssetsToImporAssets(data ?? []).filter(
      ({ chainId, address }) => chainIds.includes(chainId) && (isNonEvmChainId(chainId) || resemblesAddress(address)),
    );
    return [...new Map(records.map((record) => [getTokenSearchRowKey(record), record])).values()];
  }, [data, chainIds]);

  function getStatus(): TokenSearch['status'] {
    if (!isAllowed) return 'off';
    if (!text) return 'idle';
    if (data && text === asked) return 'done';
    return isOffline || (isError && !isFetching && text === asked) ? 'failed' : 'loading';
  }
  return { status: getStatus(), results, retry: () => void refetch() };
}
