/*
 * Defines how each kind of the feature's data is read, cached and retried. Every options function
 * pairs a key from keys.ts with a call to the PredictController, and the components pass the
 * result to TanStack Query. The controller is looked up when a query runs, not when its options
 * are built, so options may outlive a controller. Results that may be missing become null, an
 * empty list or an error, because a query must not resolve to undefined. The stale times, in
 * milliseconds, say how long a cached answer is reused before a new observer fetches again.
 */
import {
  type CryptoPriceParams,
  type CryptoTargetPriceParams,
  type FilterOptionsParams,
  type GetTradeTotalParams,
  type MarketSeriesParams,
  PREDICT_ACTIVITY_PAGE_SIZE,
  type PredictController,
  PredictPriceHistoryInterval,
  type PreviewMaxBuyOrderParams,
  type PreviewOrderParams,
  type PriceHistoryParams,
} from '@nembra/predict-controller';
import { type Hex, toErrorMessage } from '@nembra/primitives';
import { infiniteQueryOptions, keepPreviousData, queryOptions } from '@tanstack/react-query';
import { EngineHolder } from '~/core/Engine/holder';
import { DevLogger } from '~/util/logger';
import { isClosedMarket } from '../order/orderErrors';
import {
  predictActivityKeys,
  predictBalanceKeys,
  predictCryptoPriceHistoryKeys,
  predictCryptoTargetPriceKeys,
  predictFeaturedCarouselKeys,
  predictFilterOptionsKeys,
  predictGameKeys,
  predictMarketKeys,
  predictMaxBuyOrderPreviewKeys,
  predictOrderPreviewKeys,
  predictPositionsKeys,
  predictPriceHistoryKeys,
  predictSeriesKeys,
  predictTradeTotalKeys,
  predictUnrealizedPnLKeys,
} from './keys';
import { readMarketAgain } from './readMarketAgain';
import { toTimestampSeconds } from './timestamps';

// Read on each call, because restoring a wallet creates a new controller.
const getController = () => EngineHolder.context.PredictController;

/**
 * Checks that the engine is running before touching its context, so a query that starts too early
 * fails with a clear message. Its callers are async functions, where the throw becomes a rejected
 * promise that the query handles as an ordinary failure.
 */
function requireController(): PredictController {
  const controller = EngineHolder.isRunning ? getController() : undefined;
  if (!controller) throw new Error('PredictController not available');
  return controller;
}

/**
 * The page parameter is an offset in entries, not a page number. With a limit of 10, two pages
 * that are not empty lead to offset 20, even if the second held only 3 entries. Counting the
 * entries received would give 13 and read part of the range again.
 */
export const predictActivityOptions = ({
  address,
  limit = PREDICT_ACTIVITY_PAGE_SIZE,
}: {
  address: string;
  limit?: number;
}) =>
  infiniteQueryOptions({
    queryKey: predictActivityKeys.byAddress(address, limit),
    queryFn: ({ pageParam }) => getController().getActivity({ address: address as Hex, limit, offset: pageParam }),
    initialPageParam: 0,
    // Only an empty page is the last one: a short page may be followed by others.
    getNextPageParam: (lastPage, pages) => (lastPage.length > 0 ? pages.length * limit : undefined),
  });

export const predictBalanceOptions = ({ address = '' }: { address?: string } = {}) =>
  queryOptions({
    queryKey: predictBalanceKeys.detail(address),
    queryFn: async () => {
      const balance = await getController().getBalance({ address: address as Hex });
      DevLogger.log('usePredictBalance: Loaded balance', { balance });
      return balance;
    },
    staleTime: 10_000,
  });

/**
 * The price is kept without end: it never becomes stale, and it stays in the cache after its last
 * observer is gone.
 */
export const predictCryptoTargetPriceOptions = (params: CryptoTargetPriceParams & { eventId: string }) => {
  const { eventId, symbol, eventStartTime, variant, endDate, twapWindowSeconds } = params;
  return queryOptions({
    queryKey: predictCryptoTargetPriceKeys.detail(eventId, symbol, eventStartTime, variant, endDate, twapWindowSeconds),
    queryFn: async () => {
      const price = await getController().getCryptoTargetPrice({
        eventId,
        symbol,
        eventStartTime,
        variant,
        endDate,
        twapWindowSeconds,
      });
      // With an infinite stale time, a null result would be kept as the final answer. Throwing
      // makes it a failure, which the query can retry and which a later observer can request
      // again.
      if (price === null) throw new Error(`Crypto target price unavailable for event ${eventId}`);
      return price;
    },
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: Number.POSITIVE_INFINITY,
  });
};

export const predictFeaturedCarouselOptions = () =>
  queryOptions({
    queryKey: predictFeaturedCarouselKeys.all(),
    queryFn: async () => requireController().getCarouselMarkets(),
    staleTime: 10_000,
  });

/**
 * The key holds the normalized parameters, while the request sends them as given. Equivalent
 * parameters therefore share the answer to whichever request ran first.
 */
export const predictFilterOptionsOptions = (params: FilterOptionsParams) =>
  queryOptions({
    queryKey: predictFilterOptionsKeys.list(params),
    queryFn: async () => requireController().listFilterOptions(params),
    staleTime: 10_000,
  });

export const predictMarketOptions = ({ marketId }: { marketId: string }) =>
  queryOptions({
    queryKey: predictMarketKeys.detail(marketId),
    // TanStack Query treats undefined as a failed read, so a market that is not found is stored as
    // null.
    queryFn: async () => (await getController().getMarket({ marketId })) ?? null,
    staleTime: 10_000,
  });

/**
 * Without retries a refused preview is reported at once instead of after several delayed attempts.
 */
export const predictMaxBuyOrderPreviewOptions = (params: PreviewMaxBuyOrderParams) =>
  queryOptions({
    queryKey: predictMaxBuyOrderPreviewKeys.detail(params),
    queryFn: () => getController().previewMaxBuyOrder(params),
    retry: false,
  });

/**
 * While a new amount loads, `data` is still the answer for the previous one, so compare `maxAmountSpent` with the
 * amount you need.
 */
export const predictOrderPreviewOptions = ({
  marketId,
  outcomeId,
  outcomeTokenId,
  side,
  size,
  positionId,
}: PreviewOrderParams) => {
  // The same six values make the key and the request, so nothing that is sent is missing from the
  // key.
  const params = { marketId, outcomeId, outcomeTokenId, side, size, positionId };
  return queryOptions({
    queryKey: predictOrderPreviewKeys.detail(params),
    queryFn: () =>
      getController()
        .previewOrder(params)
        .catch((error) => {
          // The error shows that the cached market is out of date, so the market is read again.
          // The error is still thrown, because the preview itself has failed and its observers
          // must learn of it.
          if (isClosedMarket(toErrorMessage(error))) readMarketAgain(marketId);
          throw error;
        }),
    retry: false,
    placeholderData: keepPreviousData,
  });
};

/**
 * Stale after five seconds, half the time used for the balance.
 */
export const predictPositionsOptions = ({ address }: { address: string }) =>
  queryOptions({
    queryKey: predictPositionsKeys.byAddress(address),
    queryFn: () => getController().getPositions({ address: address as Hex }),
    staleTime: 5_000,
  });

export const predictCryptoPriceHistoryOptions = ({ symbol, eventStartTime, variant, endDate }: CryptoPriceParams) =>
  queryOptions({
    queryKey: predictCryptoPriceHistoryKeys.detail(symbol, eventStartTime, variant, endDate),
    // Maps the points to the time and value pairs that are cached, with times converted to
    // seconds. A missing history becomes an empty list. The result never becomes stale, and a
    // failure is not retried.
    queryFn: async () => {
      const points = await getController().getCryptoPriceHistory({ symbol, eventStartTime, variant, endDate });
      return (points ?? []).map(({ timestamp, price }) => ({ time: toTimestampSeconds(timestamp), value: price }));
    },
    staleTime: Number.POSITIVE_INFINITY,
    retry: 0,
  });

/**
 * The default interval is filled in before the key is built, so leaving it out and passing ONE_DAY
 * share one entry and send the same request.
 */
export const predictPriceHistoryOptions = ({
  marketId,
  interval = PredictPriceHistoryInterval.ONE_DAY,
  fidelity,
  startTs,
  endTs,
}: PriceHistoryParams) =>
  queryOptions({
    queryKey: predictPriceHistoryKeys.detail(marketId, interval, fidelity, startTs, endTs),
    // A missing history becomes an empty list, so readers of the data need no separate case for
    // it.
    queryFn: async () =>
      (await getController().getPriceHistory({ marketId, fidelity, interval, startTs, endTs })) ?? [],
    staleTime: 5_000,
  });

export const predictSeriesOptions = (params: MarketSeriesParams) =>
  queryOptions({
    queryKey: predictSeriesKeys.detail(params),
    queryFn: () => getController().getMarketSeries(params),
    staleTime: 10_000,
  });

/** What a bet has cost, or a sale has brought, with all fees. Null if it cannot be told. */
export const predictTradeTotalOptions = ({ address, activity }: GetTradeTotalParams) =>
  queryOptions({
    queryKey: predictTradeTotalKeys.detail(address, activity.id),
    // The key contains only the activity's ID, while the request gets the whole activity. A
    // changed activity with the same ID therefore reuses the cached total until it is stale.
    queryFn: async () => (await getController().getTradeTotal({ address, activity })) ?? null,
    // The wallet's own fee is collected a little after the trade.
    staleTime: 10_000,
  });

export const predictUnrealizedPnLOptions = ({ address }: { address: string }) =>
  queryOptions({
    queryKey: predictUnrealizedPnLKeys.byAddress(address),
    queryFn: async () => {
      const unrealized = await getController().getUnrealizedPnL({ address: address as Hex });
      DevLogger.log('useUnrealizedPnL: Loaded unrealized P&L', unrealized);
      // Null stands for an absent result, which keeps it apart from the undefined data of a query
      // that has not finished yet.
      return unrealized ?? null;
    },
    staleTime: 10_000,
  });

/** All queries of the feature, by the names in their keys. */
export const predictQueries = {
  activity: { keys: predictActivityKeys, options: predictActivityOptions },
  balance: { keys: predictBalanceKeys, options: predictBalanceOptions },
  cryptoPriceHistory: { keys: predictCryptoPriceHistoryKeys, options: predictCryptoPriceHistoryOptions },
  cryptoTargetPrice: { keys: predictCryptoTargetPriceKeys, options: predictCryptoTargetPriceOptions },
  featuredCarousel: { keys: predictFeaturedCarouselKeys, options: predictFeaturedCarouselOptions },
  filterOptions: { keys: predictFilterOptionsKeys, options: predictFilterOptionsOptions },
  game: { keys: predictGameKeys },
  market: { keys: predictMarketKeys, options: predictMarketOptions },
  maxBuyOrderPreview: { keys: predictMaxBuyOrderPreviewKeys, options: predictMaxBuyOrderPreviewOptions },
  orderPreview: { keys: predictOrderPreviewKeys, options: predictOrderPreviewOptions },
  positions: { keys: predictPositionsKeys, options: predictPositionsOptions },
  priceHistory: { keys: predictPriceHistoryKeys, options: predictPriceHistoryOptions },
  series: { keys: predictSeriesKeys, options: predictSeriesOptions },
  tradeTotal: { keys: predictTradeTotalKeys, options: predictTradeTotalOptions },
  unrealizedPnL: { keys: predictUnrealizedPnLKeys, options: predictUnrealizedPnLOptions },
} as const;
