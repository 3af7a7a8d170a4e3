import { isObject, tryParseJson } from '@nembra/primitives';

/** Token symbols by chain id. "*" stands for every chain, or for every token of a chain. */
export type WildcardTokenList = Readonly<Record<string, readonly string[]>>;

const WILDCARD = '*';
const NOTHING: WildcardTokenList = Object.freeze({});

export const isValidWildcardTokenList = (value: unknown): value is WildcardTokenList =>
  isObject(value) &&
  !Array.isArray(value) &&
  Object.values(value).every((symbols) => Array.isArray(symbols) && symbols.every((one) => typeof one === 'string'));

export function isTokenInWildcardList(
  symbol: string | undefined,
  list: WildcardTokenList = NOTHING,
  chainId?: string,
): boolean {
  if (!symbol || !chainId) return false;
  const wanted = symbol.toLowerCase();
  return [WILDCARD, chainId]
    .flatMap((key) => (Object.hasOwn(list, key) ? (list[key] ?? []) : []))
    .some((listed) => listed === WILDCARD || listed.toLowerCase() === wanted);
}

/** The token list of a remote flag, else the build's list. The latter is JSON. */
export function getWildcardTokenListFromConfig(remote: unknown, _flag?: string, local?: string): WildcardTokenList {
  for (const value of [remote, local]) {
    const list = typeof value === 'string' ? tryParseJson(value) : value;
    if (isValidWildcardTokenList(list)) return list;
  }
  return NOTHING;
}

/** Whether a token passes the allow and block lists. An empty list has no effect. */
export function isTokenAllowed(
  symbol: string | undefined,
  allowList: WildcardTokenList = NOTHING,
  blockList: WildcardTokenList = NOTHING,
  chainId?: string,
): boolean {
  if (!symbol || !chainId) return false;
  const isListed = (list: WildcardTokenList) => isTokenInWildcardList(symbol, list, chainId);
  return (Object.keys(allowList).length === 0 || isListed(allowList)) && !isListed(blockList);
}
