import type { BridgeQuote, BridgeToken } from '@nembra/bridge-controller';
import { formatTokenQuantity } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { locale } from '~/locales/i18n';
import { formatFiat } from '~/util/amounts';
import { getAssetIdOfBridgeToken, getNembraFeePercent, type TradeStop } from '~/util/swaps';

/** What is known of the sale of one token. */
export type BatchSellTokenData = {
  key: string;
  tokenSymbol: string;
  isLoading: boolean;
  isQuoteUnavailable: boolean;
  quote?: BridgeQuote;
  /** What has to be said of it before it is sold. */
  stop?: TradeStop;
};
export type BatchSellTokenDataById = Readonly<Record<string, BatchSellTokenData | undefined>>;

type QuoteValue = {
  amount?: string;
  valueInCurrency?: string | number;
  symbol: string;
  currency: string;
};

/** The worth of an amount; the amount itself where its worth is not known. */
export function formatQuoteDisplayValue({ amount, valueInCurrency, symbol, currency }: QuoteValue): string {
  const isWorthless = !valueInCurrency || (Number(valueInCurrency) === 0 && Number(amount) > 0);
  if (amount && isWorthless) return `${formatTokenQuantity(amount, locale)} ${symbol}`;
  return valueInCurrency === undefined || valueInCurrency === ''
    ? '-'
    : formatFiat(new BigNumber(valueInCurrency), currency);
}

/** The tokens that will leave: while quotes are on their way all of them, then those that have one. */
export function getFinalReviewQuoteData({
  isLoading,
  sourceTokens,
  tokenDataByAssetId,
}: {
  isLoading: boolean;
  sourceTokens: readonly BridgeToken[];
  tokenDataByAssetId: BatchSellTokenDataById;
}): { sourceTokens: BridgeToken[]; tokenData: BatchSellTokenData[] } {
  const kept = sourceTokens.flatMap((token) => {
    const data = tokenDataByAssetId[getAssetIdOfBridgeToken(token) ?? ''];
    return data && (isLoading || !(data.isLoading || data.isQuoteUnavailable)) ? [{ token, data }] : [];
  });
  return { sourceTokens: kept.map(({ token }) => token), tokenData: kept.map(({ data }) => data) };
}

/**
 * What all sales bring together, and what they bring at least: without the part of it that pays for the gas. Cut, never
 * rounded up.
 */
export function sumReceived(
  tokenData: readonly BatchSellTokenData[],
  kind: 'amount' | 'minimum',
  takenFee: BigNumber.Value = 0,
) {
  const quotes = tokenData.flatMap(({ quote }) => (quote ? [quote.quote.dest] : []));
  const add = (values: (string | undefined)[]) =>
    values.length > 0 && values.every(Boolean)
      ? values.reduce((sum, value) => sum.plus(value ?? 0), new BigNumber(0)).toFixed()
      : undefined;
  if (kind === 'amount') {
    return {
      amount: add(quotes.map(({ normalizedAmount }) => normalizedAmount)),
      valueInCurrency: add(quotes.map(({ valueInCurrency }) => valueInCurrency)),
    };
  }
  const least = add(quotes.map(({ minAmountNormalized }) => minAmountNormalized));
  const worth = add(quotes.map(({ minAmountValueInCurrency }) => minAmountValueInCurrency));
  if (!least || !Number(least)) return { amount: least, valueInCurrency: worth };
  const left = BigNumber.max(0, new BigNumber(least).minus(takenFee));
  return { amount: left.toFixed(), valueInCurrency: worth && left.div(least).times(worth).toFixed() };
}

/** Our own fee of the sales in percent, from the smallest to the greatest where they differ. */
export function formatOwnFeePercent(quotes: readonly BridgeQuote[]): string {
  const percents = quotes.map(getNembraFeePercent);
  const ends = new Set([Math.min(...percents), Math.max(...percents)]);
  return [...ends].map((percent) => formatTokenQuantity(percent, locale)).join('–');
}
