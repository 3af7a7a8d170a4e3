import { getNativeTokenAddress, isObject, isSameHex, safeFormatChainIdToHex, ZERO_ADDRESS } from '@nembra/primitives';

/** Identifies a token in pay records and flags. */
export type PayTokenReference = { address: string; chainId: string };

/** Addresses by hex chain id, both in lower case. */
export type TokensByChain = Readonly<Record<string, readonly string[]>>;

export type SubsidizedRoutes = readonly { source: PayTokenReference; target: PayTokenReference }[];

export function isMatchingPayToken(
  payToken: Partial<PayTokenReference> | undefined,
  token: Partial<PayTokenReference>,
): boolean {
  if (!payToken?.chainId || !token.chainId) return false;
  const [chainId, other] = [toHexChainId(payToken.chainId), toHexChainId(token.chainId)];
  return chainId === other && isSameHex(toPayAddress(payToken.address, chainId), toPayAddress(token.address, other));
}

/**
 * Pay records and balances use different addresses for some chains' native coins, so all are mapped to the zero
 * address.
 */
const toPayAddress = (address: string | undefined, chainId: string) =>
  isSameHex(address, getNativeTokenAddress(chainId)) ? ZERO_ADDRESS : address;

export const isTokenOf = (tokens: TokensByChain, { address, chainId }: PayTokenReference) =>
  tokens[toHexChainId(chainId)]?.includes(address.toLowerCase()) ?? false;

export const isTokenBlocked = (token: PayTokenReference, blocked: TokensByChain) => isTokenOf(blocked, token);

/** Whether payments from one token to another are free of fees for the user. */
export function isSubsidizedRoute(
  routes: SubsidizedRoutes,
  source: PayTokenReference,
  target: PayTokenReference,
): boolean {
  return routes.some((route) => isMatchingPayToken(route.source, source) && isMatchingPayToken(route.target, target));
}

/** Whether a token has at least one route without fees. */
export const isSubsidizedSource = (routes: SubsidizedRoutes, source: PayTokenReference) =>
  routes.some((route) => isMatchingPayToken(route.source, source));

/** Entries that are not lists of strings are ignored. */
export function readTokensByChain(value: unknown): TokensByChain {
  if (!isObject(value) || Array.isArray(value)) return {};
  return Object.fromEntries(
    Object.entries(value).flatMap(([chainId, addresses]) =>
      Array.isArray(addresses)
        ? [[toHexChainId(chainId), addresses.filter(isText).map((address) => address.toLowerCase())]]
        : [],
    ),
  );
}

export const isText = (value: unknown): value is string => typeof value === 'string';

const toHexChainId = (chainId: string) => safeFormatChainIdToHex(chainId).toLowerCase();
