import { PERPS_CONSTANTS } from '@nembra/perps-controller';
import { formatPercentage, formatPerpsFiat, formatPerpsPrice, readMarketTexts } from '~/util/perps';
import type { ShownMarket } from '../frame/usePerpsNavigation';
import { usePerpsLineState } from '../hooks/usePerpsConnectionState';
import { usePerpsLivePrices } from '../hooks/usePerpsPrices';

const formatChange = (change: number) =>
  change >= 1 ? formatPerpsFiat(change, { stripTrailingZeros: false, minimumDecimals: 2 }) : formatPerpsPrice(change);

/** The formatted price of a market: the live one, or else the price from the market list. */
export function useShownPrice(market: ShownMarket) {
  const update = usePerpsLivePrices({ symbols: [market.symbol], throttleMs: 250 })[market.symbol];
  const { isLive } = usePerpsLineState();
  const price = Number(update?.price);
  const percent = Number.parseFloat(update?.percentChange24h ?? '');
  if (!(price > 0)) {
    const known = readMarketTexts(market);
    return {
      price: known.price || PERPS_CONSTANTS.FallbackPriceDisplay,
      percentText: known.change24hPercent,
      changeText: known.change24h,
      isOld: !isLive || market.isStale === true,
    };
  }
  const hasChange = !Number.isNaN(percent);
  const change = hasChange ? price - price / (1 + percent / 100) : 0;
  const sign = change > 0 ? '+' : change < 0 ? '-' : '';
  return {
    value: price,
    price: formatPerpsPrice(price),
    percentText: hasChange ? formatPercentage(percent) : '',
    changeText: hasChange ? sign + formatChange(Math.abs(change)) : '',
    isOld: !isLive,
  };
}
