/*
 * Turns the raw numbers of a market into display text with the formatters that the caller passes
 * in. A figure that is absent becomes a placeholder, so the caller needs no checks of its own.
 */
import { PERPS_CONSTANTS } from '../constants/perpsConfig';
import type { PerpsMarketDataFormatters } from '../types/platform';
import type { PerpsMarketData } from '../types/records';

/** Formats the figures of a market row. The changes show a placeholder when there is no price of the day before. */
export function writeMarketFigures(
  { formatPerpsFiat, priceRangesUniversal, formatPercentage, formatVolume }: PerpsMarketDataFormatters,
  {
    price,
    change24h,
    changePercent24h,
    volume24h,
    openInterest,
  }: { price: number; change24h?: number; changePercent24h?: number; volume24h: number; openInterest: number },
): Pick<PerpsMarketData, 'price' | 'change24h' | 'change24hPercent' | 'volume' | 'openInterest'> {
  const formatPrice = (value: number) => formatPerpsFiat(value, { ranges: priceRangesUniversal });
  // The sign is written apart from the amount, which is formatted without one: -12.5 gives "-" and
  // then the text for 12.5. A change of 0 gets no sign.
  const sign = !change24h ? '' : change24h > 0 ? '+' : '-';
  const unknown = PERPS_CONSTANTS.FallbackDataDisplay;
  // A price of 0 or less counts as no price, whereas a change of 0 is a real figure and is
  // formatted.
  return {
    price: price > 0 ? formatPrice(price) : PERPS_CONSTANTS.FallbackPriceDisplay,
    change24h: change24h === undefined ? unknown : `${sign}${formatPrice(Math.abs(change24h))}`,
    change24hPercent: changePercent24h === undefined ? unknown : formatPercentage(changePercent24h),
    volume: formatVolume(volume24h),
    openInterest: formatVolume(openInterest),
  };
}
