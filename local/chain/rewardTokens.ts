import { getAddress } from 'viem/utils';
import { localAddress } from './keys';

/** What the first season of the rewards was paid in, on the chain with id 59144. Nobody holds any at first. */
export const tivraToken = {
  address: getAddress(localAddress('tivra token')),
  name: 'Tivra',
  symbol: 'TIVRA',
  decimals: 18,
} as const;
export const TIVRA_CHAIN_ID = 59144;
