import { getNativeAssetForChainId } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { createSelector } from 'reselect';
import { RequestStatus, SortOrder } from './enums';
import { processFeatureFlags } from './featureFlags';
import { calcAtomicTokenAmount } from './quotes/amounts';
import { getSentAmountInMinimalUnit } from './quotes/checkQuote';
import { judgePriceImpact } from './quotes/fees';
import { calcQuoteMetadata, mergeQuoteMetadata, toQuoteMetadataV1 } from './quotes/metadata';
import type { BridgeQuote, QuoteMetadata, QuoteResponse, RateState, ValuedAmount } from './quotes/types';
import type { BridgeControllerState } from './types';

const LAMPORTS_DECIMALS = 9;

/** The controller's state, with the prices that the wallet knows. */
export type BridgeAppState = BridgeControllerState &
  RateState & { remoteFeatureFlags?: { bridgeConfigV2?: unknown; bridgeConfig?: unknown } };

type QuoteChoice = {
  sortOrder?: SortOrder;
  /** The user's choice. It applies while it is among the quotes. */
  selectedQuote?: { quote: { requestId: string } } | null;
};

export type BridgeQuotes = {
  sortedQuotes: BridgeQuote[];
  recommendedQuote: BridgeQuote | null;
  activeQuote: BridgeQuote | null;
  isLoading: boolean;
  /** Whether the quotes will refresh automatically. */
  isQuoteGoingToRefresh: boolean;
  quotesLastFetchedMs: number | null;
  quotesInitialLoadTimeMs: number | null;
  quotesRefreshCount: number;
  quoteFetchError: string | null;
};

export const selectBridgeFeatureFlags = createSelector(
  [
    ({ remoteFeatureFlags }: Pick<BridgeAppState, 'remoteFeatureFlags'>) =>
      remoteFeatureFlags?.bridgeConfigV2 ?? remoteFeatureFlags?.bridgeConfig,
  ],
  processFeatureFlags,
);

const selectValuedQuotes = createSelector(
  [
    ({ quotes }: BridgeAppState) => quotes,
    ({ assetExchangeRates }: BridgeAppState) => assetExchangeRates,
    ({ currencyRates }: BridgeAppState) => currencyRates,
    ({ marketData }: BridgeAppState) => marketData,
    ({ conversionRates }: BridgeAppState) => conversionRates,
  ],
  (quotes, assetExchangeRates, currencyRates, marketData, conversionRates) =>
    quotes.map((quote) => toBridgeQuote(quote, { assetExchangeRates, currencyRates, marketData, conversionRates })),
);

const selectSortedQuotes = createSelector(
  [selectValuedQuotes, (_state: BridgeAppState, { sortOrder }: QuoteChoice) => sortOrder ?? SortOrder.COST_ASC],
  (quotes, sortOrder) => [...quotes].sort(sortOrder === SortOrder.ETA_ASC ? compareTimes : compareCosts),
);

/** The quotes with everything that screens show. The active quote is the user's choice, or else the best one. */
export const selectBridgeQuotes: (state: BridgeAppState, choice: QuoteChoice) => BridgeQuotes = createSelector(
  [
    selectSortedQuotes,
    (_state: BridgeAppState, { selectedQuote }: QuoteChoice) => selectedQuote?.quote.requestId,
    ({ quotesLoadingStatus }: BridgeAppState) => quotesLoadingStatus,
    ({ quotesLastFetched }: BridgeAppState) => quotesLastFetched,
    ({ quotesInitialLoadTime }: BridgeAppState) => quotesInitialLoadTime,
    ({ quotesRefreshCount }: BridgeAppState) => quotesRefreshCount,
    ({ quoteFetchError }: BridgeAppState) => quoteFetchError,
    selectBridgeFeatureFlags,
  ],
  (sortedQuotes, selectedId, status, lastFetched, initialLoadTime, quotesRefreshCount, quoteFetchError, flags) => {
    const recommendedQuote = sortedQuotes[0] ?? null;
    return {
      sortedQuotes,
      recommendedQuote,
      activeQuote: sortedQuotes.find(({ quote }) => quote.requestId === selectedId) ?? recommendedQuote,
      isLoading: status === RequestStatus.LOADING,
      isQuoteGoingToRefresh: status !== null && quotesRefreshCount < flags.maxRefreshCount,
      quotesLastFetchedMs: lastFetched,
      quotesInitialLoadTimeMs: initialLoadTime,
      quotesRefreshCount,
      quoteFetchError,
    };
  },
);

/** The balance that a Solana account must keep, in whole coins. */
export const selectMinimumBalanceForRentExemptionInSOL = ({
  minimumBalanceForRentExemptionInLamports,
}: Pick<BridgeControllerState, 'minimumBalanceForRentExemptionInLamports'>): string =>
  new BigNumber(minimumBalanceForRentExemptionInLamports ?? 0).shiftedBy(-LAMPORTS_DECIMALS).toFixed();

/** Converts a quote into the format for screens. */
function toBridgeQuote(original: QuoteResponse, rates: RateState): BridgeQuote {
  const { quote } = original;
  const { srcAsset, destAsset, feeData, priceData } = quote;
  const metadata: Partial<QuoteMetadata> = toQuoteMetadataV1(calcQuoteMetadata(original, rates));
  const inCoins = (amount: string | undefined): ValuedAmount[] => {
    if (!amount) return [];
    const asset = getNativeAssetForChainId(quote.srcChainId);
    return [{ asset, amount: new BigNumber(calcAtomicTokenAmount(amount, asset.decimals)!).toFixed(0) }];
  };
  const impact = priceData?.priceImpact as string | number | undefined;
  const second = {
    ...original,
    quote: {
      ...quote,
      src: { asset: srcAsset, amount: getSentAmountInMinimalUnit(quote).toString() },
      dest: { asset: destAsset, amount: quote.destTokenAmount, minAmount: quote.minDestTokenAmount },
      feeData: {
        nembrabridge: feeData.nembrabridge,
        network: inCoins(metadata.gasFee?.total.amount),
        relayer: inCoins(metadata.relayerFee?.amount),
        txFee: feeData.txFee ? [{ asset: feeData.txFee.asset, amount: feeData.txFee.amount }] : [],
      },
      // An impact of zero is not the same as an unknown one.
      priceData: { priceImpact: { amount: judgePriceImpact(impact, metadata) } },
    },
  };
  return { ...(mergeQuoteMetadata(second, metadata) as unknown as BridgeQuote), original };
}

const compareTimes = (left: BridgeQuote, right: BridgeQuote) =>
  left.estimatedProcessingTimeInSeconds - right.estimatedProcessingTimeInSeconds;

function compareCosts(left: BridgeQuote, right: BridgeQuote): number {
  const [one, other] = [left, right].map(({ cost }) => cost?.valueInCurrency ?? cost?.usd);
  if (one !== undefined && other !== undefined) return new BigNumber(one).comparedTo(other) ?? 0;
  if (one !== other) return one === undefined ? 1 : -1;
  // Without any prices, the quote with the highest output wins.
  return new BigNumber(right.quote.destTokenAmount).comparedTo(left.quote.destTokenAmount) ?? 0;
}
