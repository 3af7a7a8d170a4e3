/*
 * Defines the choices of the leaderboard's type, timeframe and sort filters, with their label
 * keys, and turns a type filter into a list of chain names. Each option list is a const tuple from
 * which its union type is derived. The label map must satisfy a Record over that union, so an
 * option added without a label does not compile. The chain lists feed one lookup table, keyed by
 * the type filter.
 */
import type { TextKey } from '~/locales/i18n';
import { HYPERLIQUID_CHAIN_NAME } from '../utils/positions';

export const TYPE_FILTER_OPTIONS = ['all', 'tokens', 'perps'] as const;
export type TypeFilter = (typeof TYPE_FILTER_OPTIONS)[number];
export const TYPE_FILTER_LABEL_KEY = {
  all: 'social_leaderboard.type_filter.all',
  tokens: 'social_leaderboard.type_filter.tokens',
  perps: 'social_leaderboard.type_filter.perps',
} as const satisfies Record<TypeFilter, TextKey>;

export const TIMEFRAME_OPTIONS = ['7d', '30d'] as const;
export type Timeframe = (typeof TIMEFRAME_OPTIONS)[number];
export const DEFAULT_TIMEFRAME: Timeframe = '7d';
export const TIMEFRAME_LABEL_KEY = {
  '7d': 'social_leaderboard.timeframe_filter.7d',
  '30d': 'social_leaderboard.timeframe_filter.30d',
} as const satisfies Record<Timeframe, TextKey>;

export const LEADERBOARD_SORT_OPTIONS = ['pnl', 'roi', 'winRate'] as const;
export type LeaderboardSort = (typeof LEADERBOARD_SORT_OPTIONS)[number];
export const DEFAULT_LEADERBOARD_SORT: LeaderboardSort = 'pnl';
export const LEADERBOARD_SORT_LABEL_KEY = {
  pnl: 'social_leaderboard.sort_filter.pnl',
  roi: 'social_leaderboard.sort_filter.roi',
  winRate: 'social_leaderboard.sort_filter.win_rate',
} as const satisfies Record<LeaderboardSort, TextKey>;

export const SPOT_CHAINS = ['base', 'solana', 'ethereum'] as const;
export const PERP_CHAINS = [HYPERLIQUID_CHAIN_NAME] as const;
export const ALL_CHAINS = [...SPOT_CHAINS, ...PERP_CHAINS] as const;

/**
 * With perps off, this table is bypassed, so even 'perps' then gives the spot chains.
 */
const CHAINS: Record<TypeFilter, readonly string[]> = { all: ALL_CHAINS, tokens: SPOT_CHAINS, perps: PERP_CHAINS };

/** The chains whose trades are included. If perps are off, only spot trades are shown. */
export const getLeaderboardChains = (type: TypeFilter, hasPerps: boolean) => (hasPerps ? CHAINS[type] : SPOT_CHAINS);
