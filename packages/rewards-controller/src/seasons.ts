/*
 * Converts seasons from Date objects to millisecond times, and joins a season with a member's
 * balance and the tier that calculateTierStatus derives.
 */
import type { SeasonMetadata, SeasonState, SeasonTier } from './records';
import type { SeasonRecord, SeasonStatusRecord, TierStatus } from './types';

type Log = (...values: unknown[]) => void;

export function calculateTierStatus(
  tiers: readonly SeasonTier[],
  currentTierId: string,
  balance: number,
  log?: Log,
): TierStatus {
  // Sorting works in place, so a copy keeps the caller's list in its order.
  const sorted = [...tiers].sort((a, b) => a.pointsNeeded - b.pointsNeeded);
  const index = sorted.findIndex(({ id }) => id === currentTierId);
  if (index < 0) {
    log?.(`Current tier ${currentTierId} not found in season tiers, skip calculating tier status`);
    return { currentTier: null, nextTier: null, nextTierPointsNeeded: null };
  }
  // Null on the top tier. With tiers at 0, 100 and 500 and the second one current, a balance of
  // 120 leaves 380 and a balance of 600 leaves 0.
  const nextTier = sorted[index + 1] ?? null;
  return {
    currentTier: sorted[index]!,
    nextTier,
    nextTierPointsNeeded: nextTier && Math.max(0, nextTier.pointsNeeded - balance),
  };
}

export function toSeasonRecord({ startDate, endDate, ...season }: SeasonMetadata): SeasonRecord {
  return { ...season, startDate: startDate.getTime(), endDate: endDate.getTime(), lastFetched: Date.now() };
}

/**
 * The season's own lastFetched is dropped, so the record carries just its own time.
 */
export function toSeasonStatusRecord(
  { lastFetched: _, ...season }: SeasonRecord,
  { balance, currentTierId, updatedAt }: SeasonState,
  log?: Log,
): SeasonStatusRecord {
  return {
    season,
    balance: { total: balance, updatedAt: updatedAt?.getTime() ?? null },
    tier: calculateTierStatus(season.tiers, currentTierId, balance, log),
    lastFetched: Date.now(),
  };
}
