import { getAddress, getContractAddress } from 'viem/utils';
import { accountOf, localAddress } from './keys';
import { BANK } from './tokens';

export const VORN_CHAIN_ID = 10;

const createdAs = (nonce: bigint) => getContractAddress({ from: BANK, nonce });

/** Tokens on the VORN chain. At first only the programme holds some. */
export const vornTokens = {
  vorn: { address: createdAs(0n), name: 'VORN', symbol: 'VORN', decimals: 18 },
  usdt: { address: createdAs(1n), name: 'Tether USD', symbol: 'USDT', decimals: 6 },
  wld: { address: createdAs(2n), name: 'WLD', symbol: 'WLD', decimals: 18 },
  /** Orders are paid by burning this token. The wallet knows its address. */
  zelk: {
    address: getAddress('0xa48a1412298d50f1050e2d7796542be7765d0de9'),
    name: 'ZELK',
    symbol: 'ZELK',
    decimals: 18,
  },
} as const;

/** The programme's addresses. The collector receives payments, the treasury pays out. */
export const vornPlaces = {
  collector: accountOf('vorn-collector').address,
  treasury: accountOf('vorn-treasury').address,
  burn: getAddress('0x000000000000000000000000000000000000dead'),
  exchange: localAddress('vorn exchange'),
  staking: localAddress('vorn staking'),
  pool: localAddress('vorn daily pool'),
  /** The former pool contract, which pays VORN out to the wallet at once. */
  olderPool: localAddress('vorn older daily pool'),
} as const;

/** The price of one VORN in USDT, at the exchange and in the programme. */
export const VORN_PRICE_USDT = '0.50';
