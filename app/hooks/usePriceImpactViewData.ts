import type { BridgeQuote } from '@nembra/bridge-controller';
import { useSelector } from 'react-redux';
import { selectBridgeFeatureFlags } from '~/selectors/bridge';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { formatCurrency, getPriceImpactThresholds, getPriceImpactViewData } from '~/util/swaps';

export function usePriceImpactViewData(priceImpactValue: string | undefined) {
  const threshold = getPriceImpactThresholds(useSelector(selectBridgeFeatureFlags));
  return getPriceImpactViewData({ priceImpactValue, threshold });
}

/** The cost of the price impact, in the user's currency. */
export function usePriceImpactFiat(quote: Pick<BridgeQuote, 'quote'> | null | undefined): string | undefined {
  const currency = useSelector(selectCurrentCurrency);
  const value = quote?.quote.priceData.priceImpact.valueInCurrency;
  return value === undefined ? undefined : formatCurrency(value, currency);
}
