import { type CaipChainId, isRecord, isSameAddress } from '@nembra/primitives';
import { type ImmersveProgramConfig, isImmersveChain, isImmersveFundingToken } from './immersve/config';

export type CardFlagToken = {
  address?: string | null;
  symbol?: string | null;
  name?: string | null;
  decimals?: number | null;
  enabled?: boolean | null;
};

/** The remote flag for the card: the chains, tokens and contracts that it works with. Any part may be missing. */
export type CardFeatureFlag = {
  chains?: Record<
    CaipChainId,
    | {
        tokens?: (CardFlagToken | null)[] | null;
        /**
         * The contracts that collect card payments, by the cardholder's region. No other spender is ever approved on
         * this chain.
         */
        tuzoConnectAddresses?: { global?: string; us?: string } | null;
        balanceScannerAddress?: string | null;
      }
    | undefined
  >;
  constants?: { accountsApiUrl?: string };
  immersve?: ImmersveProgramConfig;
  /** Whether a new virtual card appears with an animation. */
  arrivalEnabled?: boolean;
};

export type UsableFlagToken = CardFlagToken & { address: string };

/** Undefined while the card is switched off. */
export function readCardFeatureFlag(
  remoteFeatureFlags: Readonly<Record<string, unknown>>,
): CardFeatureFlag | undefined {
  const { cardFeature } = remoteFeatureFlags;
  return isRecord(cardFeature) && Object.keys(cardFeature).length > 0 ? (cardFeature as CardFeatureFlag) : undefined;
}

/** The tokens that a card can spend on a chain, in the flag's order. */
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

/** Includes disabled tokens, so that their limit can still be lowered. */
const isInFlag = (flag: CardFeatureFlag | undefined, chainId: CaipChainId, address: string): boolean => {
  const tokens = flag?.chains?.[chainId]?.tokens;
  return Array.isArray(tokens) && tokens.some((token) => isSame(token?.address, address));
};
const isSame = (known: string | null | undefined, other: string) => Boolean(known) && isSameAddress(known!, other);

/** Whether the product itself lists the token. An issuer could call any token "USDC". */
export const isKnownCardToken = (
  flag: CardFeatureFlag | undefined,
  { caipChainId, address }: { caipChainId: CaipChainId; address: string },
): boolean => isInFlag(flag, caipChainId, address) || isImmersveFundingToken(caipChainId, address);

/**
 * Whether the product knows both the token and the spender of an approval. An issuer's test contracts may take test
 * tokens, but no real ones.
 */
export function isKnownApproval(
  flag: CardFeatureFlag | undefined,
  { chainId, spender, token, isStaging }: { chainId: CaipChainId; spender: string; token: string; isStaging: boolean },
): boolean {
  return isInFlag(flag, chainId, token) ? isCollector(flag, chainId, spender) : isStaging;
}

function isCollector(flag: CardFeatureFlag | undefined, chainId: CaipChainId, address: string): boolean {
  const { tuzoConnectAddresses } = flag?.chains?.[chainId] ?? {};
  return [tuzoConnectAddresses?.global, tuzoConnectAddresses?.us].some((known) => isSame(known, address));
}

/** Whether the contract collects the payments of one of the product's cards. */
export const isCardContract = (
  flag: CardFeatureFlag | undefined,
  { caipChainId, address }: { caipChainId: CaipChainId; address: string },
): boolean =>
  isCollector(flag, caipChainId, address) ||
  (isImmersveChain(caipChainId) && isSame(flag?.immersve?.spenderAddress, address));
