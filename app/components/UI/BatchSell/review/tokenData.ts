import type { BridgeQuote, BridgeToken } from '@nembra/bridge-controller';
import { formatTokenQuantity } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { locale } from '~/locales/i18n';
import { formatFiat } from '~/util/amounts';
import { getAssetIdOfBridgeToken, getNembraFeePercent, type TradeStop } from '~/util/swaps';

export type BatchSellTokenData = {
  key: string;
  tokenSymbol: string;
  isLoading: boolean;
  isQuoteUnavailable: boolean;
  quote?: BridgeQuote;
  /** The warning to show before the token is sold. */
  stop?: TradeStop;
};
export type BatchSellTokenDataById = Readonly<Record<string, BatchSellTokenData | undefined>>;

type QuoteValue = {
  amount?: string;
  valueInCurrency?: string | number;
  symbol: string;
  currency: string;
};

/** Formats an amount's value, or the amount itself if its value is not known. */
export function formatQuoteDisplayValue({ amount, valueInCurrency, symbol, currency }: QuoteValue): string {
  const isWorthless = !valueInCurrency || (Number(valueInCurrency) === 0 && Number(amount) > 0);
  if (amount && isWorthless) return `${formatTokenQuantity(amount, locale)} ${symbol}`;
  return valueInCurrency === undefined || valueInCurrency === ''
    ? '-'
    : formatFiat(new BigNumber(valueInCurrency), currency);
}

/** The tokens that will be sold: all of them while quotes are loading, then those with a quote. */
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

/** The total and the minimum proceeds of all sales, without the part that pays for gas. Cut off, never rounded up. */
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
  const isLeast = kind === 'minimum';
  const sum = add(quotes.map((dest) => (isLeast ? dest.minAmountNormalized : dest.normalizedAmount)));
  const worth = add(quotes.map((dest) => (isLeast ? dest.minAmountValueInCurrency : dest.valueInCurrency)));
  if (!sum || !Number(sum)) return { amount: sum, valueInCurrency: worth };
  const left = BigNumber.max(0, new BigNumber(sum).minus(takenFee));
  return { amount: left.toFixed(), valueInCurrency: worth && left.div(sum).times(worth).toFixed() };
}

/** The wallet's own fee for the sales in percent, as a range if it differs. */
export function formatOwnFeePercent(quotes: readonly BridgeQuote[]): string {
  const percents = quotes.map(getNembraFeePercent);
  const ends = new Set([Math.min(...percents), Math.max(...percents)]);
  return [...ends].map((percent) => formatTokenQuantity(percent, locale)).join('–');
}
