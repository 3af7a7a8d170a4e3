import type { TokenAsset } from '@nembra/api-platform-client';
import { useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import { MINUTE } from '~/constants/time';
import { apiClient } from '~/core/apiClient';
import { useSettled } from '~/hooks/useSettled';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { WatchedToken } from './mapWatchlistTokenToTrendingAsset';

const TYPING_PAUSE_MS = 250;
const MOST_RESULTS = 50;
const NONE: TokenAsset[] = [];

/** Tokens on these chains that match the latest text, with their prices. */
export function useSearchedTokens(text: string, chainIds: readonly string[]) {
  const asked = useSettled(text, TYPING_PAUSE_MS);
  const currency = useSelector(selectCurrentCurrency);
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  const isAsked = mayAsk && asked !== '';
  const { data, isError, isFetching, refetch } = useQuery(
    apiClient.token.getSearchTokensQueryOptions(chainIds, asked, { enabled: isAsked, retry: false }),
  );
  const found = (data ?? NONE).slice(0, MOST_RESULTS);
  const { data: prices } = useQuery(
    apiClient.prices.getV3SpotPricesQueryOptions(
      found.map(({ assetId }) => assetId),
      { currency },
      { enabled: found.length > 0, retry: false, refetchInterval: MINUTE },
    ),
  );
  const tokens = found.map(({ assetId, symbol, name = symbol, decimals, rwaData }): WatchedToken => {
    const price = prices?.[assetId];
    const marketData = price ? { ...price, pricePercentChange24h: price.pricePercentChange1d } : undefined;
    return { assetId, symbol, name, decimals, rwaData, marketData };
  });
  const isCurrent = text === asked;
  return {
    data: isCurrent ? tokens : [],
    isLoading: mayAsk && text !== '' && !(isCurrent && (data || !isFetching)),
    isError: isCurrent && isError && !isFetching,
    refetch: () => refetch({ cancelRefetch: false }),
  };
}
