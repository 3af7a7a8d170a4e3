import { CHAIN_IDS, formatAddressToAssetId, type Hex, keysOf } from '@nembra/primitives';
import { buildSettings } from '~/platform/build-settings';

/** The product's dollar: where it lies on each chain, by hex chain id. */
export const KUSD_TOKEN_ADDRESS_BY_CHAIN: Readonly<Record<Hex, Hex | undefined>> = JSON.parse(buildSettings.kusdTokens);
export const MAINNET_KUSD_TOKEN_ADDRESS = KUSD_TOKEN_ADDRESS_BY_CHAIN[CHAIN_IDS.MAINNET] as Hex;
/** On the money account's chain. */
export const KUSD_TOKEN_ADDRESS = KUSD_TOKEN_ADDRESS_BY_CHAIN[CHAIN_IDS.MONAD] as Hex;

export const KUSD_DECIMALS = 6;
export const KUSD_TOKEN = { symbol: 'kUSD', name: 'Nembra USD', decimals: KUSD_DECIMALS } as const;

export const KUSD_TOKEN_ASSET_ID_BY_CHAIN = Object.fromEntries(
  keysOf(KUSD_TOKEN_ADDRESS_BY_CHAIN).map((chainId) => [
    chainId,
    formatAddressToAssetId(KUSD_TOKEN_ADDRESS_BY_CHAIN[chainId] as Hex, chainId),
  ]),
);

export const KUSD_CONVERSION_DEFAULT_CHAIN_ID = CHAIN_IDS.MAINNET;

/** Stands after amounts of the money account. */
export const MONEY_ACCOUNT_DISPLAY_SYMBOL = KUSD_TOKEN.symbol;
/** Where the money account lies, whatever the flags say. */
export const MONEY_ACCOUNT_CHAIN_ID = CHAIN_IDS.MONAD;

// What the card spends of the money account.
export const MONEY_ACCOUNT_DELEGATION_NETWORK = 'monad';
export const MONEY_ACCOUNT_DELEGATION_CAIP_CHAIN_ID = 'eip155:143';
export const MONEY_ACCOUNT_DELEGATION_TOKEN_KEY = 'vkusd';
