import { BannerAlert } from '@nembra/design-system';
import { fromTokenMinimalUnit, getNativeAssetForChainId, isNativeAddress } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { locale, strings } from '~/locales/i18n';
import { selectDestToken, selectSourceToken } from '~/selectors/bridge';
import { withDecimalMark } from '~/util/amounts';
import { formatSecondaryTokenAmount, hasMissingPriceData } from '~/util/swaps';
import { isVornDistribution } from '~/util/vorn';
import { hasMissingTokenFiatRate, useTokenFiatRate } from '../inputs/useTokenFiatRate';
import { useBridgeQuoteDataContext } from '../quote/BridgeQuoteDataProvider';
import { SwapsBannersSelectorsIDs as IDs } from '../testIds';
import { getQuoteStreamReasonString } from './getQuoteStreamReasonString';
import { getSellableCoins } from './getSellableCoins';
import { useSwapsBannersContext } from './SwapsBanners';
import { useShouldRenderGasSponsoredBanner } from './useShouldRenderGasSponsoredBanner';

export function QuoteErrorBanner() {
  const { hasNoQuotes, noQuotesReason } = useBridgeQuoteDataContext();
  if (!hasNoQuotes) return null;
  return (
    <BannerAlert severity="warning" description={getQuoteStreamReasonString(noQuotesReason)} testID={IDs.QUOTE_ERROR} />
  );
}

export function MissingQuotePriceDataBanner() {
  const { sourceAmount } = useSwapsBannersContext();
  const { activeQuote } = useBridgeQuoteDataContext();
  if (isVornDistribution() || !(Number(sourceAmount) > 0) || !activeQuote || !hasMissingPriceData(activeQuote)) {
    return null;
  }
  return (
    <BannerAlert
      severity="danger"
      description={strings('swaps.market_price_unavailable')}
      testID={IDs.MISSING_QUOTE_PRICE}
    />
  );
}

/** Warns if neither the quote nor the wallet has a price, so that the trade's fairness cannot be checked. */
export function MissingQuoteAndAssetsPriceBanner() {
  const { activeQuote } = useBridgeQuoteDataContext();
  const [sourceToken, destToken] = [useSelector(selectSourceToken), useSelector(selectDestToken)];
  const isSourceUnknown = hasMissingTokenFiatRate(sourceToken, useTokenFiatRate(sourceToken));
  const isDestUnknown = hasMissingTokenFiatRate(destToken, useTokenFiatRate(destToken));
  const unknown = isDestUnknown ? destToken : isSourceUnknown ? sourceToken : undefined;
  if (!unknown || !activeQuote || !hasMissingPriceData(activeQuote)) return null;
  return (
    <BannerAlert
      severity="warning"
      description={strings('bridge.no_price_known', { symbol: unknown.symbol })}
      testID={IDs.MISSING_QUOTE_AND_ASSETS_PRICE}
    />
  );
}

/** Shown if the sold coin also pays the fee, or the account needs a minimum balance. One press lowers the amount. */
export function InsufficientNativeReserveBanner() {
  const { latestSourceAtomicBalance, onAdjustSourceAmount } = useSwapsBannersContext();
  const { activeQuote, coinShortage, leastLeft, hasInsufficientBalance } = useBridgeQuoteDataContext();
  const sourceToken = useSelector(selectSourceToken);
  if (!sourceToken || !activeQuote || !coinShortage) return null;
  const { symbol } = getNativeAssetForChainId(sourceToken.chainId);
  const { decimals } = sourceToken;
  const sellable =
    isNativeAddress(sourceToken.address) && !hasInsufficientBalance
      ? getSellableCoins({ balance: latestSourceAtomicBalance, decimals, leastLeft, quote: activeQuote })
      : 0n;
  const amount = formatSecondaryTokenAmount(fromTokenMinimalUnit(sellable, decimals));
  const canAdjust = amount !== undefined && Number(amount) > 0;
  const need = coinShortage === 'rest' ? 'keep_rest' : canAdjust ? 'keep_for_fee' : 'need_for_fee';
  return (
    <BannerAlert
      severity="warning"
      description={strings(`bridge.${need}`, { symbol })}
      actionButtonLabel={
        canAdjust ? strings('bridge.use_amount', { amount: `${withDecimalMark(locale, amount)} ${symbol}` }) : undefined
      }
      actionButtonOnPress={canAdjust ? () => onAdjustSourceAmount(amount) : undefined}
      testID={IDs.INSUFFICIENT_NATIVE_RESERVE}
    />
  );
}

export function GasSponsoredBanner() {
  const { activeQuote, hasInsufficientBalance } = useBridgeQuoteDataContext();
  const isShown = useShouldRenderGasSponsoredBanner({
    quoteGasSponsored: Boolean(activeQuote?.quote.gasSponsored),
    hasInsufficientBalance: Boolean(hasInsufficientBalance),
  });
  return isShown ? <BannerAlert severity="info" description={strings('bridge.gas_sponsored')} /> : null;
}
