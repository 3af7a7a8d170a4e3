import type { BridgeFeatureFlags, BridgeQuote, BridgeToken } from '@nembra/bridge-controller';
import { formatPercent } from '@nembra/primitives';
import { BuildConstants } from '~/constants/BuildConstants';
import { isNegativeSecurityType } from './security';
import { exceedsPriceImpactErrorThreshold, parsePriceImpact } from './values';

type PricedQuote = { quote: { priceData?: { priceImpact?: { amount?: string | number | null } } } };

/** A trade whose price nobody knows cannot be judged. The text "0" is a known impact, the number 0 stands for none. */
export function hasMissingPriceData(quote: PricedQuote | null | undefined): boolean {
  return !quote?.quote.priceData?.priceImpact?.amount;
}

/** In percent. A flag may name one of them only. */
export type PriceImpactThresholds = { warning: number; error: number };

export function getPriceImpactThresholds({
  priceImpactThreshold,
}: Pick<BridgeFeatureFlags, 'priceImpactThreshold'>): PriceImpactThresholds {
  const { PRICE_IMPACT_ERROR_THRESHOLD, PRICE_IMPACT_WARNING_THRESHOLD } = BuildConstants.BRIDGE;
  return {
    error: priceImpactThreshold?.error ?? PRICE_IMPACT_ERROR_THRESHOLD,
    warning: priceImpactThreshold?.warning ?? PRICE_IMPACT_WARNING_THRESHOLD,
  };
}

export type PriceImpactLevel = 'normal' | 'warning' | 'error';

/** How grave a price impact is. "error" is what a trade stops at. */
export function getPriceImpactViewData({
  priceImpactValue,
  threshold,
}: {
  priceImpactValue: string | undefined;
  threshold: PriceImpactThresholds;
}): { level: PriceImpactLevel; formattedPriceImpact: string } {
  const impact = parsePriceImpact(priceImpactValue);
  const isError = exceedsPriceImpactErrorThreshold(impact, threshold.error);
  const isWarning = exceedsPriceImpactErrorThreshold(impact, threshold.warning);
  return {
    level: isError ? 'error' : isWarning ? 'warning' : 'normal',
    formattedPriceImpact: formatPriceImpact(priceImpactValue),
  };
}

/** "1.50" is "1.5%". A gain is no impact. */
export function formatPriceImpact(priceImpact?: string): string {
  const text = priceImpact?.replace('%', '').trim();
  const impact = text ? Number(text) : 0;
  return formatPercent(Number.isFinite(impact) && impact > 0 ? impact : 0, { maximumFractionDigits: 5 });
}

/** What has to be asked before a trade may leave, in this order. */
export const TradeStop = {
  TokenWarning: 'tokenWarning',
  MissingPrice: 'missingPrice',
  PriceImpact: 'priceImpact',
} as const;
export type TradeStop = (typeof TradeStop)[keyof typeof TradeStop];

const ORDER = [TradeStop.TokenWarning, TradeStop.MissingPrice, TradeStop.PriceImpact];

/** The first question that stands between a quote and its submission; nothing when it may leave. */
export function findTradeStop(
  {
    quote,
    destToken,
    thresholds,
  }: {
    quote: Pick<BridgeQuote, 'quote'> | null | undefined;
    destToken: Pick<BridgeToken, 'securityData'> | undefined;
    thresholds: PriceImpactThresholds;
  },
  /** The question that was answered last. Those before it are not asked again. */
  answered?: TradeStop,
): TradeStop | undefined {
  const impact = parsePriceImpact(quote?.quote.priceData.priceImpact.amount);
  const applies: Record<TradeStop, boolean> = {
    tokenWarning: isNegativeSecurityType(destToken?.securityData?.type),
    missingPrice: hasMissingPriceData(quote),
    priceImpact: exceedsPriceImpactErrorThreshold(impact, thresholds.error),
  };
  return ORDER.slice(answered ? ORDER.indexOf(answered) + 1 : 0).find((stop) => applies[stop]);
}
