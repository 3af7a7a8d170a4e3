import { getPerpsDisplaySymbol } from '@nembra/perps-controller';
import { strings } from '~/locales/i18n';
import { formatPositionSize } from '~/util/perps';

/**
 * Formats a size such as "0.5 ETH" without its sign. All decimals are kept, since the exchange already uses the
 * market's precision.
 */
export const describeCoins = (size: string, symbol: string): string =>
  `${formatPositionSize(Math.abs(Number(size)), 8)} ${getPerpsDisplaySymbol(symbol)}`;

/** The exchange gives 0 as the size of an order that closes the whole position, however large that is by then. */
export const describeOrderSize = (size: string, symbol: string): string =>
  Number(size) === 0 ? strings('perps.order.whole_position') : describeCoins(size, symbol);
