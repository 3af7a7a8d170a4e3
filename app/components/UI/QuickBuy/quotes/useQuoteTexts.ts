import { type BridgeQuote, sumAmounts } from '@nembra/bridge-controller';
import { formatTokenQuantity } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { useSelector } from 'react-redux';
import { SECOND } from '~/constants/time';
import { usePriceImpactFiat, usePriceImpactViewData } from '~/hooks/usePriceImpactViewData';
import { locale, strings } from '~/locales/i18n';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { formatFiat } from '~/util/amounts';
import { formatNetworkFee, getNembraFeePercent, isGaslessQuote, nameProvider } from '~/util/swaps';
import { formatExchangeRate } from '../amounts/rates';

export function useQuoteTexts(quote: BridgeQuote | null, isBuying: boolean) {
  const currency = useSelector(selectCurrentCurrency);
  const impact = usePriceImpactViewData(quote?.quote.priceData.priceImpact.amount);
  const impactFiat = usePriceImpactFiat(quote);
  if (!quote) return undefined;
  const { src, dest, srcAsset, destAsset, feeData } = quote.quote;
  const write = (amount: string | undefined, symbol: string) =>
    amount === undefined ? undefined : `${formatTokenQuantity(amount, locale)} ${symbol}`;
  const [paid, got] = [Number(src.normalizedAmount), Number(dest.normalizedAmount)];
  // The token that the sheet is for comes first.
  const rate = isBuying
    ? formatExchangeRate(
        { symbol: destAsset.symbol, currencyExchangeRate: paid / got },
        { symbol: srcAsset.symbol, currencyExchangeRate: 1 },
      )
    : formatExchangeRate(
        { symbol: srcAsset.symbol, currencyExchangeRate: got / paid },
        { symbol: destAsset.symbol, currencyExchangeRate: 1 },
      );
  // In a gasless trade, the network fee is deducted from the traded token.
  const fee = sumAmounts(isGaslessQuote(quote.quote) ? feeData.txFee : feeData.network);
  const carriage = sumAmounts(feeData.relayer);
  const percent = getNembraFeePercent(quote);
  const { nembrabridge } = feeData;
  const isOurFeePaid = nembrabridge !== undefined && BigInt(nembrabridge.amount) > 0n;
  const sent = quote.sentAmount?.valueInCurrency;
  return {
    received: write(dest.normalizedAmount, destAsset.symbol),
    minimum: write(dest.minAmountNormalized, destAsset.symbol),
    rate,
    networkFee: formatNetworkFee(currency, quote),
    networkFeeInCoins: fee?.asset && write(fee.normalizedAmount, fee.asset.symbol),
    /** The coins that the trade carries as payment for delivery on the other chain. */
    carriage:
      Number(carriage?.normalizedAmount) > 0
        ? write(carriage?.normalizedAmount, carriage?.asset?.symbol ?? '')
        : undefined,
    carriageFiat: carriage?.valueInCurrency && formatFiat(new BigNumber(carriage.valueInCurrency), currency),
    ourFeePercent: isOurFeePaid ? formatTokenQuantity(percent, locale) : undefined,
    ourFee: isOurFeePaid && sent ? formatFiat(new BigNumber(sent).times(percent).div(100), currency) : undefined,
    impact,
    impactFiat,
    provider: nameProvider(quote),
    trusted:
      srcAsset.chainId === destAsset.chainId ? undefined : strings('bridge.trusted', { provider: nameProvider(quote) }),
    time: strings('quick_buy.about_time', { time: writeTime(quote.estimatedProcessingTimeInSeconds) }),
  };
}

function writeTime(seconds: number): string {
  return seconds * SECOND >= 60 * SECOND
    ? strings('activity.minutes', { count: Math.ceil(seconds / 60) })
    : strings('activity.seconds', { count: Math.ceil(seconds) });
}
