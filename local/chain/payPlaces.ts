import type { LocalToken } from './tokens';

/** The solver's contracts, with the same addresses on every local chain. */
export const solverContracts = {
  desk: '0x501e501e501e501e501e501e501e501e501e0001',
  runner: '0x501e501e501e501e501e501e501e501e501e0002',
} as const;

const dollar = (address: LocalToken['address'], symbol: string, name: string): LocalToken => ({
  address,
  name,
  symbol,
  decimals: 6,
});

const kusd = dollar('0xacA92E438df0B2401fF60dA7E4337B687a2435DA', 'kUSD', 'Nembra USD');

/** The dollar tokens of payments, at their real addresses, without initial balances. */
export const payTokens: Readonly<Record<number, readonly LocalToken[]>> = {
  1: [kusd],
  137: [
    dollar('0x2791Bca1f2de4661ED88A30C99A7a9449Aa84174', 'USDC.e', 'USD Coin (PoS)'),
    dollar('0xC011a7E12a19f7B1f670d46F03B03f3342E82DFB', 'pUSD', 'Polymarket USD'),
  ],
  143: [kusd],
  59144: [
    kusd,
    dollar('0x176211869cA2b568f2A7D4EE941E073a821EE1ff', 'USDC', 'USD Coin'),
    dollar('0xA219439258ca9da29E9Cc4cE5596924745e12B93', 'USDT', 'Tether USD'),
  ],
};
