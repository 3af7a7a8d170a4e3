/*
 * Queries a token's price candles once a minute and, when the live feature flag is on, also
 * subscribes to the candles that OHLCVService pushes. Both meet in one memo, which sorts the
 * fetched candles and merges the live ones into them. The series key ties live candles to one
 * asset, interval and currency, and is returned so that callers can tell one series from the next.
 */
import { useQuery } from '@tanstack/react-query';
import { useEffect, useMemo, useState } from 'react';
import { useSelector } from 'react-redux';
import { CHART_DATA_THRESHOLD, CHART_INTERVAL_CONFIGS, type TokenOverviewChartInterval } from '~/components/UI/Tokens';
import { DAY, HOUR, MINUTE } from '~/constants/time';
import { apiClient } from '~/core/apiClient';
import { EngineHolder } from '~/core/Engine/holder';
import { selectIsOffline } from '~/selectors/connectivityController';
import { selectTokenDetailsOhlcvWsEnabled } from '~/selectors/featureFlagController/tokenDetails';
import type { TokenMarket } from '../price/useTokenMarket';
import { addLiveCandle, type LiveCandles, mergeLiveCandles } from './mergeLiveCandles';

const INTERVAL_MS = {
  '1m': MINUTE,
  '5m': 5 * MINUTE,
  '15m': 15 * MINUTE,
  '1h': HOUR,
  '4h': 4 * HOUR,
  '1d': DAY,
  '1w': 7 * DAY,
} as const satisfies Record<TokenOverviewChartInterval, number>;

/** A token's candles in the user's currency. The last one is updated live. */
export function useTokenCandles(
  assetId: string | undefined,
  interval: TokenOverviewChartInterval,
  market: TokenMarket,
) {
  const { currency, mayAsk } = market;
  const isOffline = useSelector(selectIsOffline);
  const isLive = useSelector(selectTokenDetailsOhlcvWsEnabled);
  const [live, setLive] = useState<LiveCandles>();
  // The live state outlives a change of asset, interval or currency, so this key goes along with
  // each live candle and into the merge.
  const seriesKey = [assetId, interval, CHART_INTERVAL_CONFIGS[interval], currency].join('|');
  // An id such as eip155:1/erc20:0xabc gives eip155:1 and erc20:0xabc. Without an id both parts
  // are empty, and the query below is disabled.
  const [chainId = '', asset = ''] = assetId?.split('/') ?? [];

  const { data, dataUpdatedAt, isLoading, isError, refetch } = useQuery(
    apiClient.prices.getV3CandlesQueryOptions(
      chainId,
      asset,
      { currency, interval },
      { enabled: assetId !== undefined && mayAsk && !isOffline, retry: 1, refetchInterval: MINUTE },
    ),
  );

  useEffect(() => {
    if (!isLive || !mayAsk || !assetId) return;
    // What subscribe returns becomes the effect's cleanup, so the old subscription ends before one
    // with new inputs starts.
    return EngineHolder.context.OHLCVService.subscribe({ assetId, interval, currency }, (candle) =>
      setLive((known) => addLiveCandle(known, seriesKey, candle, Date.now())),
    );
  }, [isLive, mayAsk, assetId, interval, currency, seriesKey]);

  const candles = useMemo(() => {
    // Sorts a copy, because sort works in place and would reorder the array held in the query
    // cache.
    const fetched = [...(data?.candles ?? [])].sort((one, other) => one.time - other.time);
    // Counts fetched candles only: live candles can't lift a short series over the threshold.
    if (fetched.length < CHART_DATA_THRESHOLD) return [];
    return mergeLiveCandles({ fetched, fetchedAt: dataUpdatedAt, live, seriesKey, intervalMs: INTERVAL_MS[interval] });
  }, [data, dataUpdatedAt, live, seriesKey, interval]);

  // A disabled query doesn't fail by itself, so being offline without data is reported as an error
  // here. With cached data the candles stay usable.
  return { candles, seriesKey, isLoading, isError: isError || (isOffline && !data), refetch };
}
