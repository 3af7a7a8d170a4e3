import type { BridgeQuote } from '@nembra/bridge-controller';
import { formatTokenQuantity } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { locale } from '~/locales/i18n';
import { formatFiat } from '~/util/amounts';
import type { BridgeToken } from '~/util/assets';
import { getAssetIdOfBridgeToken, type TradeStop } from '~/util/swaps';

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

/** What all sales bring together, and what they bring at least. Cut, never rounded up. */
export function sumReceived(tokenData: readonly BatchSellTokenData[], kind: 'amount' | 'minimum') {
  const quotes = tokenData.flatMap(({ quote }) => (quote ? [quote.quote.dest] : []));
  const add = (values: (string | undefined)[]) =>
    values.length > 0 && values.every(Boolean)
      ? values.reduce((sum, value) => sum.plus(value ?? 0), new BigNumber(0)).toFixed()
      : undefined;
  return kind === 'amount'
    ? {
        amount: add(quotes.map(({ normalizedAmount }) => normalizedAmount)),
        valueInCurrency: add(quotes.map(({ valueInCurrency }) => valueInCurrency)),
      }
    : {
        amount: add(quotes.map(({ minAmountNormalized }) => minAmountNormalized)),
        valueInCurrency: add(quotes.map(({ minAmountValueInCurrency }) => minAmountValueInCurrency)),
      };
}
