import type { Address } from 'viem';
import { type LocalToken, stablecoins } from './tokens';

/** Dollars on the test network of Arbitrum, at their real address. */
export const perpsTestDollar = {
  address: '0x1baAbB04529D43a73232B713C0FE471f7c7334d5',
  name: 'USDC2',
  symbol: 'USDC',
  decimals: 6,
} as const satisfies LocalToken;

/** The deposit bridge of the perps exchange, on each of its networks. */
export const perpsBridges: Record<'mainnet' | 'testnet', { chainId: number; address: Address; token: LocalToken }> = {
  mainnet: {
    chainId: 42161,
    address: '0x2df1c51e09aecf9cacb7bc98cb1742757f163df7',
    token: stablecoins.arbitrumUsdc,
  },
  testnet: {
    chainId: 421614,
    address: '0x08cfc1b6b2dcf36a1480b99353a354aa8ac56f89',
    token: perpsTestDollar,
  },
};
