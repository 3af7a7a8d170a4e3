import { CHAIN_IDS, type Hex } from '@nembra/primitives';
import { buildSettings } from '~/platform/build-settings';

export const KUSD_DECIMALS = 6;
export const KUSD_TOKEN = { symbol: 'kUSD', name: 'Nembra USD', decimals: KUSD_DECIMALS } as const;

/** By hex chain id, with checksums. */
export const KUSD_TOKEN_ADDRESS_BY_CHAIN: Readonly<Record<Hex, Hex>> = JSON.parse(buildSettings.kusdTokenAddresses);

export const KUSD_TOKEN_ASSET_ID_BY_CHAIN: Readonly<Record<Hex, string>> = Object.fromEntries(
  Object.entries(KUSD_TOKEN_ADDRESS_BY_CHAIN).map(([id, address]) => [id, `eip155:${Number(id)}/erc20:${address}`]),
);

/** Where the money account is. */
export const KUSD_TOKEN_ADDRESS = KUSD_TOKEN_ADDRESS_BY_CHAIN[CHAIN_IDS.MONAD] as Hex;

/** Where kUSD is bought, and got for other tokens, unless another chain is named. */
export const KUSD_CONVERSION_DEFAULT_CHAIN_ID = CHAIN_IDS.MAINNET;

/** In percent a year, what the product pays on kUSD. */
export const KUSD_CONVERSION_APY = 3;
