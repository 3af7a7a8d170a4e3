import { getPerpsDisplaySymbol } from '@nembra/perps-controller';
import { formatPositionSize } from '~/util/perps';

/**
 * Formats a size such as "0.5 ETH" without its sign. All decimals are kept, since the exchange already uses the
 * market's precision.
 */
export const describeCoins = (size: string, symbol: string): string =>
  `${formatPositionSize(Math.abs(Number(size)), 8)} ${getPerpsDisplaySymbol(symbol)}`;
