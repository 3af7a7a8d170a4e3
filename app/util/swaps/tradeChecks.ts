import type { BridgeFeatureFlags, BridgeQuote, BridgeToken } from '@nembra/bridge-controller';
import { formatPercent } from '@nembra/primitives';
import { BuildConstants } from '~/constants/BuildConstants';
import { isNegativeSecurityType } from './security';
import { exceedsPriceImpactErrorThreshold, parsePriceImpact } from './values';

type PricedQuote = { quote: { priceData?: { priceImpact?: { amount?: string | number | null } } } };

/** Whether a quote lacks its price impact. The string "0" is a known impact; the number 0 means that it is missing. */
export function hasMissingPriceData(quote: PricedQuote | null | undefined): boolean {
  return !quote?.quote.priceData?.priceImpact?.amount;
}

/** In percent. The remote flag may set only one of them. */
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

/** The level of a price impact and its text. At "error", the user must confirm the trade once more. */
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

/** Writes "1.50" as "1.5%". A negative impact, which is a gain, becomes "0%". */
export function formatPriceImpact(priceImpact?: string): string {
  const text = priceImpact?.replace('%', '').trim();
  const impact = text ? Number(text) : 0;
  return formatPercent(Number.isFinite(impact) && impact > 0 ? impact : 0, { maximumFractionDigits: 5 });
}

/** Warnings that the user must confirm before a trade is submitted, in this order. */
export const TradeStop = {
  TokenWarning: 'tokenWarning',
  MissingPrice: 'missingPrice',
  PriceImpact: 'priceImpact',
} as const;
export type TradeStop = (typeof TradeStop)[keyof typeof TradeStop];

const ORDER = [TradeStop.TokenWarning, TradeStop.MissingPrice, TradeStop.PriceImpact];

/** The first warning that the user must confirm before submitting a quote; undefined if there is none. */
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
  /** The last confirmed warning. It and the ones before it are not shown again. */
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
