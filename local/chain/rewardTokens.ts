import { getAddress } from 'viem/utils';
import { localAddress } from './keys';

/** The token that paid the first season's rewards, on the chain with id 59144, without initial balances. */
export const tivraToken = {
  address: getAddress(localAddress('tivra token')),
  name: 'Tivra',
  symbol: 'TIVRA',
  decimals: 18,
} as const;
export const TIVRA_CHAIN_ID = 59144;
