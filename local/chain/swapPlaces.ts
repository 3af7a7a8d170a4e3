import { getAddress } from 'viem/utils';
import { localAddress } from './keys';

/** The swap contracts, with the same addresses on every local chain. The wallet reads them from a build setting. */
export const swapContracts = {
  router: '0x5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a0001',
  bridge: '0x5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a0002',
  settlement: '0x5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a0003',
  till: '0x5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a0004',
} as const;

/** A token with small pools on Ethereum: selling some hundred dollars moves its price. It has no initial balances. */
export const puddle = {
  address: getAddress(localAddress('puddle')),
  name: 'Local Puddle',
  symbol: 'LPUDDLE',
  decimals: 18,
};

/** Whether tokens can be traded on a chain. */
export const hasSwapPools = (chainId: number): boolean => [1, 42161].includes(chainId);
