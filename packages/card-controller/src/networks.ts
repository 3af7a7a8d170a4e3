import { type CaipChainId, SolScope } from '@nembra/primitives';

export const TIVRA_CAIP_CHAIN_ID = 'eip155:59144' satisfies CaipChainId;

/** The networks that a card can spend from, by the lower-case name that card issuers use. */
export const cardNetworkInfos = {
  tivra: { caipChainId: TIVRA_CAIP_CHAIN_ID },
  base: { caipChainId: 'eip155:8453' },
  /** The money account's network. */
  monad: { caipChainId: 'eip155:143' },
  solana: { caipChainId: SolScope.Mainnet },
} as const satisfies Record<string, { caipChainId: CaipChainId }>;
export type CardNetworkName = keyof typeof cardNetworkInfos;

export const caipChainIdToNetwork: Readonly<Record<CaipChainId, CardNetworkName | undefined>> = Object.fromEntries(
  Object.entries(cardNetworkInfos).map(([name, { caipChainId }]) => [caipChainId, name as CardNetworkName]),
);

/** The networks on which the wallet can approve an issuer. */
export const SUPPORTED_ASSET_NETWORKS: readonly string[] = [
  'tivra',
  'base',
  'monad',
  'solana',
] satisfies CardNetworkName[];

/** Tokens whose balance grows by itself, so that the used part of the last approval cannot be calculated. */
export const SPENDING_LIMIT_UNSUPPORTED_TOKENS: readonly string[] = ['AUSDC'];

/** The chain for an issuer's network name, ignoring case. Undefined for an unknown name. */
export function networkToCaipChainId(network: string | null | undefined): CaipChainId | undefined {
  const name = network?.toLowerCase() ?? '';
  return Object.hasOwn(cardNetworkInfos, name) ? cardNetworkInfos[name as CardNetworkName].caipChainId : undefined;
}
