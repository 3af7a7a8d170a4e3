import {
  assetIdsMatch,
  type DraftQuoteRequest,
  RequestStatus,
  SortOrder,
  selectBridgeQuotes,
} from '@nembra/bridge-controller';
import { formatChainIdToCaip } from '@nembra/primitives';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { selectSelectedInternalAccountByScope } from '~/selectors/accountTreeController';
import {
  selectBatchSellDestToken,
  selectBatchSellSourceTokenAmounts,
  selectBatchSellSourceTokens,
  selectBatchSellTokenSlippages,
  selectBridgeFeatureFlags,
  selectControllerFields,
} from '~/selectors/bridge';
import { selectConversionRateBySymbol } from '~/selectors/currencyRateController';
import { selectShouldUseSmartTransaction } from '~/selectors/smartTransactionsController';
import type { RootState } from '~/store/types';
import { findTradeStop, getAssetIdOfBridgeToken, getPriceImpactThresholds, getQuoteRefreshRate } from '~/util/swaps';
import { buildBatchSellQuoteRequestData } from './requests';
import type { BatchSellTokenData } from './tokenData';

/** The sale data of the selected tokens, for the screen and its sheets. */
export function useBatchSellTokenData() {
  const sourceTokens = useSelector(selectBatchSellSourceTokens);
  const destToken = useSelector(selectBatchSellDestToken);
  const amounts = useSelector(selectBatchSellSourceTokenAmounts);
  const slippages = useSelector(selectBatchSellTokenSlippages);
  const fields = useSelector(selectControllerFields);
  const flags = useSelector(selectBridgeFeatureFlags);
  const findAccount = useSelector(selectSelectedInternalAccountByScope);
  const chainId = destToken?.chainId;
  const walletAddress = chainId && findAccount(formatChainIdToCaip(chainId))?.address;
  const isStxEnabled = useSelector((state: RootState) => selectShouldUseSmartTransaction(state, chainId));
  const dollarRate = useSelector((state: RootState) => selectConversionRateBySymbol(state, 'usd'));

  const requests = useMemo(
    () =>
      buildBatchSellQuoteRequestData({
        batchSellSlippages: slippages,
        batchSellSourceTokenAmounts: amounts,
        destToken,
        smartTransactionsEnabled: isStxEnabled,
        sourceTokens,
        walletAddress: walletAddress || undefined,
        dollarRate,
      }),
    [slippages, amounts, destToken, isStxEnabled, sourceTokens, walletAddress, dollarRate],
  );

  return useMemo(() => {
    // Quotes for other amounts must not be shown or sent.
    const isCurrent =
      requests.length > 0 &&
      requests.length === fields.quoteRequest.length &&
      requests.every(({ quoteRequest }, index) => isAnswerTo(fields.quoteRequest[index], quoteRequest));
    const quotes = isCurrent ? selectBridgeQuotes(fields, { sortOrder: SortOrder.COST_ASC }).sortedQuotes : [];
    const hasEnded = [RequestStatus.FETCHED, RequestStatus.ERROR].some((end) => end === fields.quotesLoadingStatus);
    const isLoading = requests.length > 0 && quotes.length === 0 && !(isCurrent && hasEnded);
    const thresholds = getPriceImpactThresholds(flags);
    const tokenDataByAssetId = Object.fromEntries(
      sourceTokens.map((token): [string, BatchSellTokenData] => {
        const assetId = getAssetIdOfBridgeToken(token) ?? '';
        const isAsked = requests.some((request) => request.assetId === assetId);
        // An order that others fill (`intent`) cannot be sent in the same batch.
        const quote = quotes.find((one) => !one.quote.intent && assetIdsMatch(one.quote.srcAsset.assetId, assetId));
        return [
          assetId,
          {
            key: assetId,
            tokenSymbol: token.symbol,
            isLoading: isAsked && isLoading,
            isQuoteUnavailable: !isLoading && !quote,
            quote,
            stop: quote && findTradeStop({ quote, destToken: undefined, thresholds }),
          },
        ];
      }),
    );
    return {
      requests,
      sourceTokens,
      destToken,
      walletAddress: walletAddress || undefined,
      isStxEnabled,
      tokenDataByAssetId,
      isLoading,
      isRefreshing: isCurrent && fields.quotesLoadingStatus === RequestStatus.LOADING,
      hasFailed: isCurrent && fields.quotesLoadingStatus === RequestStatus.ERROR,
      lastFetchedMs: isCurrent ? fields.quotesLastFetched : null,
      isGoingToRefresh: fields.quotesRefreshCount < flags.maxRefreshCount,
      refreshRateMs: getQuoteRefreshRate(flags, destToken),
    };
  }, [requests, fields, flags, sourceTokens, destToken, walletAddress, isStxEnabled]);
}

/** Compares only the requested fields, because the controller adds others. */
const isAnswerTo = (answered: DraftQuoteRequest | undefined, asked: DraftQuoteRequest): boolean =>
  answered !== undefined &&
  Object.entries(asked).every(([key, value]) => answered[key as keyof DraftQuoteRequest] === value);
