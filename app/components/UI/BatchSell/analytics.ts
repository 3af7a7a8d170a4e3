import { BatchSellMetricsEventName, type BridgeToken } from '@nembra/bridge-controller';
import { formatChainIdToCaip } from '@nembra/primitives';
import { useEffect, useRef } from 'react';
import { EngineHolder } from '~/core/Engine/holder';
import { getAssetIdOfBridgeToken, KestlyticsSwapsEventSource } from '~/util/swaps';
import type { BatchSellTokenDataById } from './review/tokenData';
import type { BatchSellChain } from './select/tokens';
import { type BatchSellSlippages, getBatchSellSlippage } from './slippage';

const track = (eventName: string, properties: Record<string, unknown>) => {
  const { BridgeController } = EngineHolder.context;
  const location = BridgeController.getLocation() ?? KestlyticsSwapsEventSource.MainView;
  BridgeController.trackUnifiedSwapBridgeEvent(eventName, { location, ...properties });
};

const chainsOf = (chainId: string) => {
  const id = formatChainIdToCaip(chainId);
  return { chain_id_source: id, chain_id_destination: id };
};

/** Tracked once for each visit, as soon as there is something to sell. */
export function useTrackBatchSellTokenPageViewed([first]: readonly BatchSellChain[]): void {
  const isTracked = useRef(false);
  const chainId = first?.chainId;
  useEffect(() => {
    if (!chainId || isTracked.current) return;
    isTracked.current = true;
    track(BatchSellMetricsEventName.BatchSellTokenPageViewed, chainsOf(chainId));
  }, [chainId]);
}

/** Undefined if a token has no asset id. */
function describeTokens(tokens: readonly BridgeToken[]) {
  const assetIds = tokens.map((token): string => getAssetIdOfBridgeToken(token) ?? '');
  const [first] = tokens;
  if (!first || !assetIds.every(Boolean)) return undefined;
  return {
    ...chainsOf(first.chainId),
    source_token_addresses: assetIds,
    source_token_symbols: tokens.map(({ symbol }) => symbol),
  };
}

export function trackBatchSellTokenPageContinueClicked(tokens: readonly BridgeToken[]): void {
  const described = describeTokens(tokens);
  if (described) track(BatchSellMetricsEventName.BatchSellTokenPageContinueClicked, described);
}

export type BatchSellVisit = {
  batchSellSlippages: BatchSellSlippages;
  selectedTokens: readonly BridgeToken[];
  tokenData: BatchSellTokenDataById;
};

function getBatchSellQuotePageMetricProperties({ batchSellSlippages, selectedTokens, tokenData }: BatchSellVisit) {
  const described = describeTokens(selectedTokens);
  return (
    described && {
      ...described,
      slippages: described.source_token_addresses.map((assetId) => getBatchSellSlippage(batchSellSlippages, assetId)),
      has_quotes: described.source_token_addresses.map((assetId) => tokenData[assetId]?.quote !== undefined),
    }
  );
}

export function trackBatchSellQuotePageReviewClicked(visit: BatchSellVisit): void {
  const properties = getBatchSellQuotePageMetricProperties(visit);
  if (properties) track(BatchSellMetricsEventName.BatchSellQuotePageReviewClicked, properties);
}

export function trackBatchSellReviewModalSubmitted(visit: BatchSellVisit, usdQuotedGas: string | undefined): void {
  const properties = getBatchSellQuotePageMetricProperties(visit);
  if (!properties) return;
  const returns = visit.selectedTokens.map(
    (token) => visit.tokenData[getAssetIdOfBridgeToken(token) ?? '']?.quote?.quote.dest.usd,
  );
  track(BatchSellMetricsEventName.BatchSellReviewModalSubmitted, {
    ...properties,
    usd_quoted_gas: toFigure(usdQuotedGas),
    usd_quoted_return: returns.reduce((sum, value) => sum + toFigure(value), 0),
  });
}

const toFigure = (value: string | undefined): number => (Number.isFinite(Number(value)) ? Number(value) : 0);
