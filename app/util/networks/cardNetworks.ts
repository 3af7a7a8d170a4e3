import { type CaipChainId, SolScope } from '@nembra/primitives';

/** The networks from which a card can spend, by the name that card issuers use for each, in lower case. */
export const cardNetworkInfos = {
  tivra: { caipChainId: 'eip155:59144' },
  base: { caipChainId: 'eip155:8453' },
  /** The money account's. */
  monad: { caipChainId: 'eip155:143' },
  solana: { caipChainId: SolScope.Mainnet },
} as const satisfies Record<string, { caipChainId: CaipChainId }>;

/** The chain that an issuer means by a name, whatever its capitals. Nothing for one that is not known. */
export function networkToCaipChainId(network: string | null | undefined): CaipChainId | undefined {
  return Object.entries(cardNetworkInfos).find(([name]) => name === network?.toLowerCase())?.[1].caipChainId;
}
