import { type CaipChainId, SolScope } from '@nembra/primitives';

export const TIVRA_CAIP_CHAIN_ID = 'eip155:59144' satisfies CaipChainId;

/** The networks from which a card can spend, by the name that card issuers use for each, in lower case. */
export const cardNetworkInfos = {
  tivra: { caipChainId: TIVRA_CAIP_CHAIN_ID },
  base: { caipChainId: 'eip155:8453' },
  /** The money account's. */
  monad: { caipChainId: 'eip155:143' },
  solana: { caipChainId: SolScope.Mainnet },
} as const satisfies Record<string, { caipChainId: CaipChainId }>;
export type CardNetworkName = keyof typeof cardNetworkInfos;

export const caipChainIdToNetwork: Readonly<Record<CaipChainId, CardNetworkName | undefined>> = Object.fromEntries(
  Object.entries(cardNetworkInfos).map(([name, { caipChainId }]) => [caipChainId, name as CardNetworkName]),
);

/** The networks on which the wallet can let an issuer spend. */
export const SUPPORTED_ASSET_NETWORKS: readonly string[] = [
  'tivra',
  'base',
  'monad',
  'solana',
] satisfies CardNetworkName[];

/** Tokens whose balance grows by itself, so that the last approval does not tell how much of it is used. */
export const SPENDING_LIMIT_UNSUPPORTED_TOKENS: readonly string[] = ['AUSDC'];

/** The chain that an issuer means by a name, whatever its capitals. Nothing for one that is not known. */
export function networkToCaipChainId(network: string | null | undefined): CaipChainId | undefined {
  const name = network?.toLowerCase() ?? '';
  return Object.hasOwn(cardNetworkInfos, name) ? cardNetworkInfos[name as CardNetworkName].caipChainId : undefined;
}
