import {
  type BridgeQuote,
  type BridgeQuoteRequest,
  type FeatureId,
  getAssetIdsForToken,
  type QuoteResponse,
  SortOrder,
  selectBridgeQuotes,
} from '@nembra/bridge-controller';
import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { useSelector } from 'react-redux';
import { MINUTE, SECOND } from '~/constants/time';
import { apiClient } from '~/core/apiClient';
import { EngineHolder } from '~/core/Engine/holder';
import { selectBridgeFeatureFlags, selectControllerFields } from '~/selectors/bridge';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { getQuoteRefreshRate, isQuoteExpired, shouldRefreshQuote } from '~/util/swaps';

const TYPING_PAUSE_MS = 400;
/** A refresh is requested when the time is up, and takes a moment to start. */
const GRACE_MS = SECOND;

type QuoteQuestion = {
  request: BridgeQuoteRequest | null;
  featureId: FeatureId;
  selectedQuoteId: string | undefined;
  /** While a quote is being submitted, no new ones are requested. */
  isSubmitting: boolean;
};

type Answer = {
  key: string;
  quotes: QuoteResponse[];
  fetchedAt: number;
  refreshCount: number;
  hasFailed?: boolean;
};

/** The quotes of a sheet. They are separate from those of a swap screen below it. */
export function useQuickBuyQuotes({ request, featureId, selectedQuoteId, isSubmitting }: QuoteQuestion) {
  const flags = useSelector(selectBridgeFeatureFlags);
  const refreshRateMs = getQuoteRefreshRate(flags, request ? { chainId: request.srcChainId } : undefined);
  const key = request ? JSON.stringify(request) : '';
  const [answer, setAnswer] = useState<Answer>();
  const [isAsking, setIsAsking] = useState(false);
  const [round, setRound] = useState(0);
  const current = answer?.key === key ? answer : undefined;

  const ask = useEffectEvent(async (signal: AbortSignal) => {
    if (!request) return;
    setIsAsking(true);
    try {
      const quotes = await EngineHolder.context.BridgeController.fetchQuotes(request, featureId, signal);
      if (signal.aborted) return;
      setAnswer({
        key,
        quotes,
        fetchedAt: Date.now(),
        refreshCount: (current?.refreshCount ?? -1) + 1,
      });
    } catch {
      if (signal.aborted) return;
      setAnswer({ key, quotes: [], fetchedAt: Date.now(), refreshCount: 0, hasFailed: true });
    }
    setIsAsking(false);
  });

  const getPause = useEffectEvent(() => (current ? 0 : TYPING_PAUSE_MS));
  // biome-ignore lint/correctness/useExhaustiveDependencies: another amount or a press starts a new request.
  useEffect(() => {
    if (!key) return;
    const abort = new AbortController();
    const timer = setTimeout(() => ask(abort.signal), getPause());
    return () => {
      clearTimeout(timer);
      abort.abort();
      setIsAsking(false);
    };
  }, [key, featureId, round]);

  const refreshes = current !== undefined && !current.hasFailed && current.quotes.length > 0;
  const isGoingToRefresh = refreshes && shouldRefreshQuote(isSubmitting, current.refreshCount, flags.maxRefreshCount);
  const fetchedAt = current?.fetchedAt;
  useEffect(() => {
    if (!isGoingToRefresh || fetchedAt === undefined) return;
    const abort = new AbortController();
    const timer = setTimeout(() => ask(abort.signal), Math.max(0, fetchedAt + refreshRateMs - Date.now()));
    return () => {
      clearTimeout(timer);
      abort.abort();
    };
  }, [isGoingToRefresh, fetchedAt, refreshRateMs]);
  useRedrawAt(isGoingToRefresh || fetchedAt === undefined ? undefined : fetchedAt + refreshRateMs + 1);

  const { sortedQuotes, activeQuote } = useValuedQuotes(request, current?.quotes ?? NO_QUOTES, selectedQuoteId);
  return {
    quotes: sortedQuotes,
    activeQuote,
    isLoading: key !== '' && !current,
    isRefreshing: isAsking,
    hasFailed: current?.hasFailed ?? false,
    isExpired: isQuoteExpired(isGoingToRefresh || isAsking, refreshRateMs, fetchedAt),
    quotesLastFetchedAt: fetchedAt,
    quoteRefreshRateMs: refreshRateMs,
    isFresh: () => fetchedAt !== undefined && !isQuoteExpired(false, refreshRateMs + GRACE_MS, fetchedAt),
    refresh: () => setRound((count) => count + 1),
  };
}

const NO_QUOTES: QuoteResponse[] = [];

/** Adds the current prices of both tokens, because the wallet only has prices of tokens that it holds. */
function useValuedQuotes(
  request: BridgeQuoteRequest | null,
  quotes: QuoteResponse[],
  selectedQuoteId: string | undefined,
): { sortedQuotes: BridgeQuote[]; activeQuote: BridgeQuote | null } {
  const fields = useSelector(selectControllerFields);
  const currency = useSelector(selectCurrentCurrency);
  const assetIds = useMemo(() => {
    if (!request) return [];
    const { srcTokenAddress, srcChainId, destTokenAddress, destChainId } = request;
    return [...getAssetIdsForToken(srcTokenAddress, srcChainId), ...getAssetIdsForToken(destTokenAddress, destChainId)];
  }, [request]);
  const options = { staleTime: MINUTE };
  const { data: own } = useQuery(apiClient.prices.getV3SpotPricesQueryOptions(assetIds, { currency }, options));
  const { data: dollars } = useQuery(
    apiClient.prices.getV3SpotPricesQueryOptions(assetIds, { currency: 'usd' }, options),
  );

  return useMemo(() => {
    const fetched = Object.fromEntries(
      Object.entries(own ?? {}).flatMap(([assetId, price]) => {
        const usd = dollars?.[assetId]?.price;
        return price && usd
          ? [[assetId.toLowerCase(), { exchangeRate: String(price.price), usdExchangeRate: String(usd) }]]
          : [];
      }),
    );
    const state = { ...fields, quotes, assetExchangeRates: { ...fields.assetExchangeRates, ...fetched } };
    const selectedQuote = selectedQuoteId ? { quote: { requestId: selectedQuoteId } } : null;
    return selectBridgeQuotes(state, { sortOrder: SortOrder.COST_ASC, selectedQuote });
  }, [fields, quotes, own, dollars, selectedQuoteId]);
}

function useRedrawAt(time: number | undefined): void {
  const [, redraw] = useState(0);
  useEffect(() => {
    if (time === undefined || time <= Date.now()) return;
    const timer = setTimeout(() => redraw((count) => count + 1), time - Date.now());
    return () => clearTimeout(timer);
  }, [time]);
}
