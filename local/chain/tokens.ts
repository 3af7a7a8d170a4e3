import type { Address } from 'viem';

/** Creates the contracts that lie on a chain from the start, and mints. Nobody has its key: the nodes act for it. */
export const BANK = '0x10ca1000000000000000000000000000000ba4c0';

/** Where each real network has its aggregator of calls. */
export const AGGREGATOR = '0xcA11bde05977b3631167028862bE2a173976CA11';

/** Runs batches for the accounts that delegate to it. */
export const BATCH_EXECUTOR = '0x7821782178217821782178217821782178217821';

/** Acts for accounts that have signed a delegation. The batch executor obeys the contract at this address. */
export const DELEGATION_MANAGER = '0x7710771077107710771077107710771077107710';

/** `contract` names another one than the plain `Token`; it is created with the same three arguments. */
export type LocalToken = { address: Address; name: string; symbol: string; decimals: number; contract?: string };

/** The tokens that the funded wallet holds on the chain with id 1. */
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

/** At their real addresses, which the wallet knows. Nobody holds any at first. */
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
