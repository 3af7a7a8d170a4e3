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

/** What the user has of each asset. The ids of EVM assets are also there in lower case. */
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

/** A service's tokens with what the user has of them. One chain's coin is the same money as a token of it. */
export const toTokensWithBalances = (
  apiTokens: readonly BridgeAsset[],
  balancesByAssetId: BalancesByAssetId | undefined,
): BridgeToken[] =>
  mergeBridgeTokensWithBalances(convertAPITokensToBridgeTokens(apiTokens), balancesByAssetId).filter(
    ({ assetId }) =>
      !assetIdsMatch(assetId, ARC_NATIVE_ASSET_ID) && !assetIdsMatch(assetId, ARC_NATIVE_ASSET_ID_LEGACY),
  );

/** Leaves out what stands for something outside the chains, such as a share. */
export const filterOutRwaTokens = (tokens: readonly BridgeToken[]): BridgeToken[] =>
  tokens.filter(({ rwaData, name }) => !rwaData && !name?.includes('Ondo Tokenized'));

/** Worked out once for each record: lists are joined anew with every letter of a search. */
const keys = new WeakMap<BridgeToken, string>();

function keyOf(token: BridgeToken): string {
  const { assetId, chainId, address } = token;
  const key = keys.get(token) ?? (assetId ? normalizeEvmAssetId(assetId) : `${chainId}:${address.toLowerCase()}`);
  keys.set(token, key);
  return key;
}

/** Each token once, where it stands first. */
export function joinTokenLists(...lists: readonly (readonly BridgeToken[])[]): BridgeToken[] {
  const byKey = new Map<string, BridgeToken>();
  for (const token of lists.flat()) {
    const key = keyOf(token);
    if (!byKey.has(key)) byKey.set(key, token);
  }
  return [...byKey.values()];
}

/** The followed tokens of some chains, the dearest first. */
export function filterWatchlistBridgeTokens(
  tokens: readonly BridgeToken[],
  chainIds: readonly string[],
): BridgeToken[] {
  const worthOf = ({ tokenFiatAmount = 0 }: BridgeToken) => tokenFiatAmount;
  return tokens
    .filter(({ assetId }) => assetId !== undefined && chainIds.includes(getChainIdOfAsset(assetId)))
    .sort((left, right) => worthOf(right) - worthOf(left));
}
