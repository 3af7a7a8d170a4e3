import { localAddress } from './keys';
import { MONEY_CHAIN_ID, vaultShares } from './moneyPlaces';
import { payTokens } from './payPlaces';
import type { LocalToken } from './tokens';

/**
 * The card contracts, with the same addresses on each chain. Users in the United States have another spender
 * contract.
 */
export const cardContracts = {
  scanner: localAddress('balance scanner of the card'),
  global: localAddress('card spender'),
  us: localAddress('card spender for the United States'),
  /** The spender contract of the second issuer, on Base only. */
  immersve: localAddress('card spender of the second issuer'),
} as const;

/** Dollars on Base, at their real address, without initial balances. */
export const baseDollar: LocalToken = {
  address: '0x833589fCD6eDb6E08f4c7C32D4f71b54bdA02913',
  name: 'USD Coin',
  symbol: 'USDC',
  decimals: 6,
};

/** The card's networks, by the issuer's names, with the accepted tokens. */
export const cardNetworks = {
  tivra: { chainId: 59144, tokens: payTokens[59144]!.filter(({ symbol }) => symbol !== 'kUSD') },
  base: { chainId: 8453, tokens: [baseDollar] },
  /** Money accounts pay with shares of their vault. */
  monad: { chainId: MONEY_CHAIN_ID, tokens: [vaultShares] },
} as const satisfies Record<string, { chainId: number; tokens: readonly LocalToken[] }>;

/** The spender address on Solana, by the issuer's region. */
export const cardSpendersOnSolana = {
  international: '4oXuT38rHRCTv4tCxZAcnTxYoApuQVEjVvJpbiFrYkQR',
  us: '3fmdPmBGdLRZDoKUGvxYXCLSkUSN5nCnHMFE5d5YcfpP',
} as const;
