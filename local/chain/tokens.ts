import type { Address } from 'viem';

/** The bank creates the initial contracts and mints tokens. It has no private key: the nodes impersonate it. */
export const BANK = '0x10ca1000000000000000000000000000000ba4c0';

/** The address of the multicall contract on real networks. */
export const AGGREGATOR = '0xcA11bde05977b3631167028862bE2a173976CA11';

/** The code of upgraded accounts, which runs batches of calls. */
export const BATCH_EXECUTOR = '0x7821782178217821782178217821782178217821';

/** The contract that redeems signed delegations. The batch executor accepts calls from it. */
export const DELEGATION_MANAGER = '0x7710771077107710771077107710771077107710';

/** `contract` names another one than the plain `Token`; it is created with the same three arguments. */
export type LocalToken = { address: Address; name: string; symbol: string; decimals: number; contract?: string };

/** The ready wallet's tokens on the chain with id 1. */
export const tokens = {
  dollar: {
    address: '0x9cfD2b89CB80a7421d33C562c89Ce9f8B3E87259',
    name: 'Local Dollar',
    symbol: 'LUSD',
    decimals: 6,
  },
  coin: {
    address: '0x6023d0d60f73F9681593650eCF5c3d10281eE947',
    name: 'Local Coin',
    symbol: 'LCOIN',
    decimals: 18,
  },
  ticket: {
    address: '0xbA6CA664AE08a29e4C60B41e4Ef78B8Ec0C3668b',
    name: 'Local Ticket',
    symbol: 'LTICKET',
    decimals: 0,
  },
} as const;

const USDC = { name: 'USD Coin', symbol: 'USDC', decimals: 6 } as const;

/** Stablecoins at their real addresses, without initial balances. */
export const stablecoins = {
  usdc: { ...USDC, address: '0xA0b86991c6218b36c1d19D4a2e9Eb0cE3606eB48' },
  usdt: {
    address: '0xdAC17F958D2ee523a2206206994597C13D831ec7',
    name: 'Tether USD',
    symbol: 'USDT',
    decimals: 6,
    contract: 'StrictApprovalToken',
  },
  arbitrumUsdc: { ...USDC, address: '0xaf88d065e77c8cC2239327C5EDb3A432268e5831' },
} as const;
