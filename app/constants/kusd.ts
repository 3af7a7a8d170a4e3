import { CHAIN_IDS, type Hex } from '@nembra/primitives';
import { buildSettings } from '~/platform/build-settings';

export const KUSD_DECIMALS = 6;
export const KUSD_TOKEN = { symbol: 'kUSD', name: 'Nembra USD', decimals: KUSD_DECIMALS } as const;

/** Checksummed addresses by hex chain id. */
export const KUSD_TOKEN_ADDRESS_BY_CHAIN: Readonly<Record<Hex, Hex>> = JSON.parse(buildSettings.kusdTokenAddresses);

export const KUSD_TOKEN_ASSET_ID_BY_CHAIN: Readonly<Record<Hex, string>> = Object.fromEntries(
  Object.entries(KUSD_TOKEN_ADDRESS_BY_CHAIN).map(([id, address]) => [id, `eip155:${Number(id)}/erc20:${address}`]),
);

/** The kUSD contract on the money account's chain. */
export const KUSD_TOKEN_ADDRESS = KUSD_TOKEN_ADDRESS_BY_CHAIN[CHAIN_IDS.MONAD] as Hex;

/** The default chain for buying kUSD and for converting other tokens to it. */
export const KUSD_CONVERSION_DEFAULT_CHAIN_ID = CHAIN_IDS.MAINNET;

export const KUSD_CONVERSION_APY = 3;
