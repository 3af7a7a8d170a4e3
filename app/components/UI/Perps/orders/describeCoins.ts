import { getPerpsDisplaySymbol } from '@nembra/perps-controller';
import { formatPositionSize } from '~/util/perps';

/** "0.5 ETH", whichever way it went. The exchange writes sizes with the decimals of their market: none is rounded off. */
export const describeCoins = (size: string, symbol: string): string =>
  `${formatPositionSize(Math.abs(Number(size)), 8)} ${getPerpsDisplaySymbol(symbol)}`;
