import { getAddress } from 'viem/utils';
import { localAddress } from './keys';

/** The same on every local chain. The wallet's build setting names these addresses. */
export const swapContracts = {
  router: '0x5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a0001',
  bridge: '0x5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a0002',
  settlement: '0x5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a5a0003',
} as const;

/** There is little of it on Ethereum: a sale of some hundred dollars moves its price. Nobody holds any at first. */
export const puddle = {
  address: getAddress(localAddress('puddle')),
  name: 'Local Puddle',
  symbol: 'LPUDDLE',
  decimals: 18,
};

/** The chains on which tokens can be traded for each other. */
export const hasSwapPools = (chainId: number): boolean => [1, 42161].includes(chainId);
