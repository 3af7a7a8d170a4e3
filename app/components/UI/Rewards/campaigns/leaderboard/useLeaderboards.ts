/*
 * Turns the differing leaderboard resources of three campaigns into one Leaderboard shape that the
 * views can show without knowing the campaign. Each hook loads a board and the member's position
 * separately, then calls assemble with a function that maps its own entry type and a formatter for
 * its value. The same mapping is applied to the board's entries and to the member's neighbours, so
 * both can be merged into one list. The hook for the holding campaign also picks a tier, using the
 * choice in the store.
 */
import type { OndoLeaderboardPosition, PerpsLeaderboardEntry, PitchLeaderboardEntry } from '@nembra/rewards-controller';
import { useSelector } from 'react-redux';
import type { RootState } from '~/store/types';
import { formatPercentChange, formatSignedUsd } from '../../utils/formatUtils';
import { useCampaignResource } from '../useCampaignResource';
import type { LeaderboardEntry, LeaderboardPlace } from './arrangeEntries';

/** The number of winners in each tier. */
export const ONDO_GM_TIER_MAX_WINNERS = 5;
export const PERPS_TRADING_MAX_WINNERS = 20;
/**
 * Used both for the number of prizes in the caption and for the crowns, so the two agree: rank 20
 * has a crown, rank 21 has none.
 */
export const PREDICT_THE_PITCH_CAMPAIGN_MAX_WINNERS = 20;

/**
 * The contract between the hooks and the views. The place is null when there is no position to
 * show, and formatValue must suit the value that the entries carry.
 */
export type Leaderboard = {
  entries: LeaderboardEntry[];
  place: LeaderboardPlace | null;
  formatValue(value: number): string;
  isLoading: boolean;
  hasError: boolean;
  refetch(): Promise<unknown>;
};

/** `rate` is a fraction: 0.184 becomes "+18.40%". */
export const formatRateOfReturn = (rate: number) => formatPercentChange(rate * 100);

type Ranked = { rank: number; referralCode: string };
type Loaded = { isLoading: boolean; hasError: boolean; refetch(): Promise<void> };

function assemble<Entry extends Ranked>({
  board,
  position,
  entries = [],
  own,
  toEntry,
  formatValue,
}: {
  board: Loaded;
  position: Loaded;
  entries: readonly Entry[] | undefined;
  /**
   * Null means that no place is shown. The rank should belong to the same ranking as the entries,
   * because arrangeEntries merges the two.
   */
  own: { rank: number; neighbors: readonly Entry[] } | null;
  toEntry(entry: Entry): LeaderboardEntry;
  formatValue(value: number): string;
}): Leaderboard {
  // Loading follows the board alone, so a slow position does not hold back the entries. An error
  // in either resource counts.
  return {
    entries: entries.map(toEntry),
    place: own && { rank: own.rank, neighbors: own.neighbors.map(toEntry) },
    formatValue,
    isLoading: board.isLoading,
    hasError: board.hasError || position.hasError,
    // Since hasError does not tell which resource failed, a retry loads both again.
    refetch: () => Promise.all([board.refetch(), position.refetch()]),
  };
}

export function usePerpsLeaderboard(campaignId: string): Leaderboard {
  const board = useCampaignResource('perpsTradingCampaignLeaderboards', campaignId);
  const position = useCampaignResource('perpsTradingCampaignLeaderboardPositions', campaignId);
  const toEntry = ({ rank, referralCode, pnl, qualified }: PerpsLeaderboardEntry) => ({
    rank,
    referralCode,
    value: pnl,
    isQualified: qualified,
  });
  // The position already has a rank and neighbours, so it can be passed on as it is.
  const own = position.data;
  return assemble({ board, position, entries: board.data?.entries, own, toEntry, formatValue: formatSignedUsd });
}

/** Crowns mark the possible winners, and are not shown in a preview. */
export function usePitchLeaderboard(campaignId: string, { isPreview }: { isPreview: boolean }): Leaderboard {
  const board = useCampaignResource('predictThePitchLeaderboards', campaignId);
  const position = useCampaignResource('predictThePitchLeaderboardPositions', campaignId);
  const own = position.data;
  const toEntry = ({ rank, referralCode, roi }: PitchLeaderboardEntry) => ({
    rank,
    referralCode,
    value: roi,
    // This is only known for the member's own entry.
    isQualified: rank === own?.rank ? own.eligible : true,
    hasCrown: !isPreview && rank <= PREDICT_THE_PITCH_CAMPAIGN_MAX_WINNERS,
  });
  return assemble({ board, position, entries: board.data?.entries, own, toEntry, formatValue: formatRateOfReturn });
}

/** Returns the parts of the member's position that the holding campaign's leaderboard needs. */
export const buildLeaderboardUserPosition = (
  position: OndoLeaderboardPosition | null | undefined,
): Pick<OndoLeaderboardPosition, 'projectedTier' | 'rank' | 'neighbors'> | null =>
  position ? { projectedTier: position.projectedTier, rank: position.rank, neighbors: position.neighbors } : null;

/** Returns the leaderboard of the chosen tier, which at first is the member's own. */
export function useOndoLeaderboard(campaignId: string): Leaderboard & { tiers: string[]; tier: string | null } {
  const board = useCampaignResource('ondoCampaignLeaderboards', campaignId);
  const position = useCampaignResource('ondoCampaignLeaderboardPositions', campaignId);
  const chosen = useSelector(({ rewards }: RootState) => rewards.ondoCampaignLeaderboards[campaignId]?.selectedTier);
  // The tier names are the keys of the board's data, so there are none until it has loaded.
  const tiers = Object.keys(board.data?.tiers ?? {});
  // A stored choice wins; otherwise the first key is used. With neither, the tier is null and no
  // picker is shown.
  const tier = chosen ?? tiers[0] ?? null;
  const own = buildLeaderboardUserPosition(position.data);
  // Tier names are compared without regard to case. If the user views another tier, the place is
  // left out, so that a rank from one tier is not inserted into the list of another.
  const isOwnTier = own?.projectedTier.toUpperCase() === tier?.toUpperCase();
  // A null tier would make the expression for the entries false; the final undefined lets assemble
  // fall back to an empty list. The same happens for a chosen tier that the board does not
  // contain.
  const leaderboard = assemble({
    board,
    position,
    entries: (tier !== null && board.data?.tiers[tier]?.entries) || undefined,
    own: isOwnTier ? own : null,
    toEntry: ({ rank, referralCode, rateOfReturn, qualified }) => ({
      rank,
      referralCode,
      value: rateOfReturn,
      isQualified: qualified,
    }),
    formatValue: formatRateOfReturn,
  });
  return { ...leaderboard, tiers, tier };
}
