import { getNativeTokenAddress, isObject, isSameHex, safeFormatChainIdToHex, ZERO_ADDRESS } from '@nembra/primitives';

/** A token as the pay record and the flags name it. */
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

/** A native coin has several addresses: pay records and balances do not use the same one on every chain. */
const toPayAddress = (address: string | undefined, chainId: string) =>
  isSameHex(address, getNativeTokenAddress(chainId)) ? ZERO_ADDRESS : address;

export const isTokenOf = (tokens: TokensByChain, { address, chainId }: PayTokenReference) =>
  tokens[toHexChainId(chainId)]?.includes(address.toLowerCase()) ?? false;

export const isTokenBlocked = (token: PayTokenReference, blocked: TokensByChain) => isTokenOf(blocked, token);

/** Whether somebody else bears the fees from one token to another. */
export function isSubsidizedRoute(
  routes: SubsidizedRoutes,
  source: PayTokenReference,
  target: PayTokenReference,
): boolean {
  return routes.some((route) => isMatchingPayToken(route.source, source) && isMatchingPayToken(route.target, target));
}

/** Whether a token pays without a fee for something. */
export const isSubsidizedSource = (routes: SubsidizedRoutes, source: PayTokenReference) =>
  routes.some((route) => isMatchingPayToken(route.source, source));

/** What is no list of texts is left out. */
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
