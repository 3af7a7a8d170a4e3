import { type CaipChainId, isRecord, isSameAddress } from '@nembra/primitives';
import { type ImmersveProgramConfig, isImmersveFundingToken } from './immersve/config';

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
        /** Who takes the money for a card, by the place of its holder. Nobody else is ever approved on this chain. */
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

/** Also one that is no longer offered: its limit can still be lowered. */
const isInFlag = (flag: CardFeatureFlag | undefined, chainId: CaipChainId, address: string): boolean => {
  const tokens = flag?.chains?.[chainId]?.tokens;
  return Array.isArray(tokens) && tokens.some((token) => isSame(token?.address, address));
};
const isSame = (known: string | null | undefined, other: string) => Boolean(known) && isSameAddress(known!, other);

/** Whether the product itself names a token that a card spends. An issuer's word alone could name any as "USDC". */
export const isKnownCardToken = (
  flag: CardFeatureFlag | undefined,
  { caipChainId, address }: { caipChainId: CaipChainId; address: string },
): boolean => isInFlag(flag, caipChainId, address) || isImmersveFundingToken(caipChainId, address);

/**
 * Whether the product knows the token that a card issuer wants to take, and who would take it. An issuer that tests has
 * contracts of its own, which may take its test tokens and no real ones.
 */
export function isKnownApproval(
  flag: CardFeatureFlag | undefined,
  { chainId, spender, token, isStaging }: { chainId: CaipChainId; spender: string; token: string; isStaging: boolean },
): boolean {
  if (!isInFlag(flag, chainId, token)) return isStaging;
  const { tuzoConnectAddresses } = flag?.chains?.[chainId] ?? {};
  return [tuzoConnectAddresses?.global, tuzoConnectAddresses?.us].some((known) => isSame(known, spender));
}
