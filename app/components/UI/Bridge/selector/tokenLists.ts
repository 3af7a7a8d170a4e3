import { assetIdsMatch, type BridgeAsset, type BridgeToken } from '@nembra/bridge-controller';
import { formatAddressToAssetId, getChainIdOfAsset, isNonEvmChainId } from '@nembra/primitives';
import {
  ARC_NATIVE_ASSET_ID,
  ARC_NATIVE_ASSET_ID_LEGACY,
  convertAPITokensToBridgeTokens,
  normalizeEvmAssetId,
} from '~/util/swaps';

export type BalanceEntry = Pick<
  BridgeToken,
  'balance' | 'balanceFiat' | 'tokenFiatAmount' | 'currencyExchangeRate' | 'accountType'
>;
export type BalancesByAssetId = Record<string, BalanceEntry>;

/** The user's balances by asset id. EVM assets are also listed under their lower-case id. */
export function getBalancesByAssetId(tokens: readonly BridgeToken[]): BalancesByAssetId {
  const balances: BalancesByAssetId = {};
  for (const { address, chainId, balance, balanceFiat, tokenFiatAmount, currencyExchangeRate, accountType } of tokens) {
    const assetId = formatAddressToAssetId(address, chainId);
    if (!assetId || !balance) continue;
    const entry = { balance, balanceFiat, tokenFiatAmount, currencyExchangeRate, accountType };
    balances[assetId] = entry;
    if (!isNonEvmChainId(chainId)) balances[assetId.toLowerCase()] = entry;
  }
  return balances;
}

export function mergeBridgeTokensWithBalances(
  tokens: readonly BridgeToken[],
  balancesByAssetId: BalancesByAssetId | undefined,
): BridgeToken[] {
  if (!balancesByAssetId) return [...tokens];
  return tokens.map((token) => {
    const { assetId, chainId } = token;
    const entry = assetId && balancesByAssetId[isNonEvmChainId(chainId) ? assetId : assetId.toLowerCase()];
    if (!entry) return token;
    return {
      ...token,
      balance: entry.balance,
      balanceFiat: entry.balanceFiat ?? token.balanceFiat,
      tokenFiatAmount: entry.tokenFiatAmount ?? token.tokenFiatAmount,
      currencyExchangeRate: entry.currencyExchangeRate ?? token.currencyExchangeRate,
      accountType: entry.accountType ?? token.accountType,
    };
  });
}

/**
 * Adds the user's balances to the service's tokens. On some chains, the native coin also exists as a token with the
 * same balance.
 */
export const toTokensWithBalances = (
  apiTokens: readonly BridgeAsset[],
  balancesByAssetId: BalancesByAssetId | undefined,
): BridgeToken[] =>
  mergeBridgeTokensWithBalances(convertAPITokensToBridgeTokens(apiTokens), balancesByAssetId).filter(
    ({ assetId }) =>
      !assetIdsMatch(assetId, ARC_NATIVE_ASSET_ID) && !assetIdsMatch(assetId, ARC_NATIVE_ASSET_ID_LEGACY),
  );

/** Leaves out tokens that represent real-world assets, such as shares. */
export const filterOutRwaTokens = (tokens: readonly BridgeToken[]): BridgeToken[] =>
  tokens.filter(({ rwaData, name }) => !rwaData && !name?.includes('Ondo Tokenized'));

/** Cached for each token, because the lists are joined again at every typed letter. */
const keys = new WeakMap<BridgeToken, string>();

function keyOf(token: BridgeToken): string {
  const { assetId, chainId, address } = token;
  const key = keys.get(token) ?? (assetId ? normalizeEvmAssetId(assetId) : `${chainId}:${address.toLowerCase()}`);
  keys.set(token, key);
  return key;
}

/** Joins the lists without duplicates; the first occurrence is kept. */
export function joinTokenLists(...lists: readonly (readonly BridgeToken[])[]): BridgeToken[] {
  const byKey = new Map<string, BridgeToken>();
  for (const token of lists.flat()) {
    const key = keyOf(token);
    if (!byKey.has(key)) byKey.set(key, token);
  }
  return [...byKey.values()];
}

/** The watched tokens on the given chains, sorted by value. */
export function filterWatchlistBridgeTokens(
  tokens: readonly BridgeToken[],
  chainIds: readonly string[],
): BridgeToken[] {
  const worthOf = ({ tokenFiatAmount = 0 }: BridgeToken) => tokenFiatAmount;
  return tokens
    .filter(({ assetId }) => assetId !== undefined && chainIds.includes(getChainIdOfAsset(assetId)))
    .sort((left, right) => worthOf(right) - worthOf(left));
}
