import { getContractAddress } from 'viem/utils';
import { BANK } from './tokens';

export const VORN_CHAIN_ID = 10;

const createdAs = (nonce: bigint) => getContractAddress({ from: BANK, nonce });

/** The tokens on the VORN chain. Nobody holds any at first. */
export const vornTokens = {
  vorn: { address: createdAs(0n), name: 'VORN', symbol: 'VORN', decimals: 18 },
  usdt: { address: createdAs(1n), name: 'Mock USDT', symbol: 'mUSDT', decimals: 6 },
  wld: { address: createdAs(2n), name: 'WLD', symbol: 'WLD', decimals: 18 },
  zelk: { address: createdAs(3n), name: 'ZELK', symbol: 'ZELK', decimals: 18 },
} as const;
