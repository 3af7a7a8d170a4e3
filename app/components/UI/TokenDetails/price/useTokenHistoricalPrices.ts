import type { PriceHistory } from '@nembra/api-platform-client';
import { useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import { CHART_DATA_THRESHOLD, type TimePeriod } from '~/components/UI/Tokens';
import { MINUTE } from '~/constants/time';
import { apiClient } from '~/core/apiClient';
import { selectIsOffline } from '~/selectors/connectivityController';
import { getVornWalletToken } from '~/util/vorn/wallet-tokens';
import { distributeDataPoints, type PricePoint } from './pricePoints';
import type { TokenMarket } from './useTokenMarket';

const NO_POINTS: readonly PricePoint[] = [];

/** The points to draw for a period. Empty when there are too few for a chart. */
export function useTokenHistoricalPrices(assetId: string | undefined, period: TimePeriod, market: TokenMarket) {
  const isOffline = useSelector(selectIsOffline);
  const [chainId = '', asset = ''] = assetId?.split('/') ?? [];
  // The price service has no history for tokens priced only by the VORN programme.
  const isOwnPrice = market.figures?.marketCap === undefined && getVornWalletToken(assetId ?? '') !== undefined;
  const hasHistory = market.mayAsk && market.figures !== undefined && !isOwnPrice;
  const { data, isLoading, isError } = useQuery({
    ...apiClient.prices.getV3HistoricalPricesQueryOptions(
      chainId,
      asset,
      { currency: market.currency, timePeriod: period },
      { enabled: hasHistory && !isOffline, retry: 1, refetchInterval: 5 * MINUTE },
    ),
    select: toDrawnPoints,
  });
  return {
    points: (hasHistory && data) || NO_POINTS,
    isLoading: isLoading || market.isLoading,
    isUnreachable: market.isUnreachable || (hasHistory && !data && (isError || isOffline)),
  };
}

function toDrawnPoints({ prices }: PriceHistory): readonly PricePoint[] {
  // Keep one point for each time, and drop times that are no valid date.
  const byTime = new Map(prices.filter(([time]) => !Number.isNaN(new Date(time).getTime())));
  const points = [...byTime].sort(([one], [other]) => one - other);
  return points.length < CHART_DATA_THRESHOLD ? NO_POINTS : distributeDataPoints(points);
}
