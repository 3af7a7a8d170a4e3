import { parseUnits } from 'viem/utils';
import { VORN_PRICE_USDT, vornPlaces, vornTokens } from '../../chain/vornTokens';

export const PAYMENT_SPLIT_BPS = 7000;
export const PAYMENT_QUOTE_VERSION = 'local-1';

const { wld, zelk, vorn, usdt } = vornTokens;
const { collector, burn } = vornPlaces;
const inUsdt = (price: string) => parseUnits(price, usdt.decimals);

/** The assets that pay for orders. `price` is in raw USDT for one whole token. */
export const paymentAssets = [
  { id: 'WLD', token: wld, price: inUsdt('2.50'), collectionAddress: collector },
  { id: 'ZELK', token: zelk, price: inUsdt('0.04'), collectionAddress: burn },
  { id: 'VORN', token: vorn, price: inUsdt(VORN_PRICE_USDT), collectionAddress: collector },
] as const;
