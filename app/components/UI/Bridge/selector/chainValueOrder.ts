/*
 * Orders chains by the fiat value the user holds on them, with chains from a remote feature flag
 * in front. The flag is parsed into a clean list of entries, and the assets are summed per chain
 * under CAIP ids, so that both can be matched with the ranking. The ranking alone decides which
 * chains appear; flag and holdings only move them.
 */
import type { ChainRankingEntry } from '@nembra/bridge-controller';
import { type CaipChainId, isCaipChainId, isObject } from '@nembra/primitives';
import { createSelector } from 'reselect';
import { selectRemoteFeatureFlags } from '~/selectors/featureFlagController';

export const CHAIN_VALUE_ORDER_OVERRIDE_KEY = 'swapsChainValueOrderOverride';

/**
 * One shared array, so that an empty result keeps its identity for memoised callers; frozen
 * because they all share it.
 */
const NO_OVERRIDES: readonly ChainRankingEntry[] = Object.freeze([]);

/** Chains that come first, whatever the user holds. */
export function parsePositionOverrides(value: unknown): readonly ChainRankingEntry[] {
  // The flag's shape is not guaranteed: a value of another form counts as an empty list, and unfit
  // entries are dropped one by one. For a repeated chain id the first entry wins.
  const listed = isObject(value) && Array.isArray(value.positionOverrides) ? value.positionOverrides : [];
  const kept = new Map<CaipChainId, ChainRankingEntry>();
  for (const entry of listed.filter(isPromotedChainEntry)) {
    if (!kept.has(entry.chainId)) kept.set(entry.chainId, { chainId: entry.chainId, name: entry.name });
  }
  return kept.size > 0 ? [...kept.values()] : NO_OVERRIDES;
}

const isPromotedChainEntry = (entry: unknown): entry is ChainRankingEntry =>
  isObject(entry) && isCaipChainId(entry.chainId) && typeof entry.name === 'string' && entry.name.trim() !== '';

export const selectChainValueOrderOverride = createSelector([selectRemoteFeatureFlags], (flags) =>
  parsePositionOverrides(flags[CHAIN_VALUE_ORDER_OVERRIDE_KEY]),
);

type AssetsByChain = Record<string, readonly { chainId?: string; fiat?: { balance?: number } }[]>;

/** The total value of the user's assets on each chain. */
export function getHoldingsByChain(assets: AssetsByChain): Map<string, number> {
  const holdings = new Map<string, number>();
  for (const [key, list] of Object.entries(assets)) {
    for (const asset of list) {
      // The asset's own chain id goes before the key it is listed under. Hex and CAIP forms of a
      // chain share one total: `0x1` and `eip155:1` both count for `eip155:1`.
      const chainId = normalizeChainId(asset.chainId ?? key);
      if (chainId) holdings.set(chainId, (holdings.get(chainId) ?? 0) + getFiatBalance(asset.fiat?.balance));
    }
  }
  return holdings;
}

function normalizeChainId(chainId: string): string | undefined {
  if (isCaipChainId(chainId)) return chainId;
  // Any other format gives undefined, and the asset is left out of the totals.
  return /^0x[\da-f]+$/i.test(chainId) ? `eip155:${BigInt(chainId)}` : undefined;
}

/**
 * Anything but a positive finite number counts as 0. A single NaN would otherwise spoil its
 * chain's total and the sort comparison.
 */
const getFiatBalance = (balance: unknown): number =>
  typeof balance === 'number' && Number.isFinite(balance) && balance > 0 ? balance : 0;

/** Sorts chains by the value held on them, after the pinned ones. */
export function getChainValueOrder(
  ranking: readonly ChainRankingEntry[],
  assets: AssetsByChain,
  overrides: readonly ChainRankingEntry[],
): ChainRankingEntry[] {
  const holdings = getHoldingsByChain(assets);
  const worthOf = ({ chainId }: ChainRankingEntry) => holdings.get(chainId) ?? 0;
  // The sort is stable, so equal chains keep their ranking.
  const sorted = [...ranking].sort((left, right) => worthOf(right) - worthOf(left));
  // An override that is not in the ranking adds nothing. With A, B, C worth 0, 50 and 20 and an
  // override for A, the order is A, B, C; without it, B, C, A.
  const promoted = overrides.flatMap(({ chainId }) => sorted.find((entry) => entry.chainId === chainId) ?? []);
  return [...promoted, ...sorted.filter((entry) => !promoted.includes(entry))];
}
