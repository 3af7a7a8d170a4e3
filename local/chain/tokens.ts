/** Creates the contracts that lie on a chain from the start, and mints. Nobody has its key: the nodes act for it. */
export const BANK = '0x10ca1000000000000000000000000000000ba4c0';

/** Where each real network has its aggregator of calls. */
export const AGGREGATOR = '0xcA11bde05977b3631167028862bE2a173976CA11';

/** Runs batches for the accounts that delegate to it. */
export const BATCH_EXECUTOR = '0x7821782178217821782178217821782178217821';

/** The tokens on the chain with id 1, in the order in which the bank creates them: the addresses follow from it. */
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
