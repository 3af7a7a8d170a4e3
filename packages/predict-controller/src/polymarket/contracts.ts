import type { Hex } from '@nembra/primitives';

/** The venue's contracts on Polygon. */
export const MATIC_CONTRACTS_V2 = {
  /** pUSD, the currency of the venue. */
  collateral: '0xC011a7E12a19f7B1f670d46F03B03f3342E82DFB',
  /** USDC.e. Shares are redeemed for it, and Safe wallets may hold it. */
  legacyCollateral: '0x2791Bca1f2de4661ED88A30C99A7a9449Aa84174',
  /** Converts USDC.e to pUSD. */
  onRamp: '0x93070a847efEf7F70739046A929D47a521F5B8ee',
  /** Converts pUSD to USDC.e. */
  offRamp: '0x2957922Eb93258b93368531d39fAcCA3B4dC5854',
  conditionalTokens: '0x4D97DCd97eC945f40cF65F87097ACe5EA0476045',
  exchange: '0xE111180000d2663C0091e4f400237545B87B996B',
  negRiskExchange: '0xe2222d279d744050d28e00520010520000310F59',
  negRiskAdapter: '0xd91E80cF2E7be2e162c6513ceD06f1dD0dA35296',
} as const satisfies Record<string, Hex>;

export const POLYGON_MAINNET_CHAIN_ID = 137;
export const POLYGON_CHAIN_ID_HEX = '0x89';

export function getContractConfig(chainId: number): typeof MATIC_CONTRACTS_V2 {
  if (chainId !== POLYGON_MAINNET_CHAIN_ID) throw new Error('Invalid network');
  return MATIC_CONTRACTS_V2;
}

export const HASH_ZERO_BYTES32 = `0x${'0'.repeat(64)}` as const;
