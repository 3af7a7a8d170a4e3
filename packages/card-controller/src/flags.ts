import { type CaipChainId, isRecord, isSameAddress } from '@nembra/primitives';
import type { ImmersveProgramConfig } from './immersve/config';

export type CardFlagToken = {
  address?: string | null;
  symbol?: string | null;
  name?: string | null;
  decimals?: number | null;
  enabled?: boolean | null;
};

/** What the product says of the card: where it works, with which tokens and contracts. Any of it may be missing. */
export type CardFeatureFlag = {
  chains?: Record<
    CaipChainId,
    | {
        tokens?: (CardFlagToken | null)[] | null;
        /** Who takes the money for a card, by the place of its holder. */
        tuzoConnectAddresses?: { global?: string; us?: string } | null;
        balanceScannerAddress?: string | null;
      }
    | undefined
  >;
  constants?: { accountsApiUrl?: string };
  immersve?: ImmersveProgramConfig;
  /** Whether a new virtual card comes into sight by and by. */
  arrivalEnabled?: boolean;
};

export type UsableFlagToken = CardFlagToken & { address: string };

/** Nothing while the card is switched off. */
export function readCardFeatureFlag(
  remoteFeatureFlags: Readonly<Record<string, unknown>>,
): CardFeatureFlag | undefined {
  const { cardFeature } = remoteFeatureFlags;
  return isRecord(cardFeature) && Object.keys(cardFeature).length > 0 ? (cardFeature as CardFeatureFlag) : undefined;
}

/** The tokens with which a card can pay on a chain, in the flag's order. */
export function getSupportedTokensByChainId(
  flag: CardFeatureFlag | undefined,
  chainId: CaipChainId,
): UsableFlagToken[] {
  const tokens = flag?.chains?.[chainId]?.tokens;
  if (!Array.isArray(tokens)) return [];
  return tokens.filter(
    (token): token is UsableFlagToken => typeof token?.address === 'string' && token.enabled !== false,
  );
}

/**
 * Whether the product knows of somebody whom a card issuer names as the one to take money. An issuer that tests has
 * contracts of its own, which may take its test tokens and no real ones.
 */
export function isKnownSpender(
  flag: CardFeatureFlag | undefined,
  { chainId, spender, token, isStaging }: { chainId: CaipChainId; spender: string; token: string; isStaging: boolean },
): boolean {
  const isSame = (one: string) => (other: string) => isSameAddress(other, one);
  const { global, us } = flag?.chains?.[chainId]?.tuzoConnectAddresses ?? {};
  const known = [global, us].filter((address) => address !== undefined);
  const isReal = getSupportedTokensByChainId(flag, chainId).some(({ address }) => isSame(address)(token));
  return known.length === 0 || known.some(isSame(spender)) || (isStaging && !isReal);
}
