/*
 * Holds the chosen filters, and which filter is open, if any.
 */
import { useState } from 'react';
import { DEFAULT_LEADERBOARD_SORT, DEFAULT_TIMEFRAME } from './filters';
import type { LeaderboardFilters } from './useTopTraders';

export type OpenFilter = keyof LeaderboardFilters | undefined;

/** The user's filters, kept while the screen is open. */
export function useLeaderboardFilters() {
  const [filters, setFilters] = useState<LeaderboardFilters>({
    type: 'all',
    timeframe: DEFAULT_TIMEFRAME,
    sort: DEFAULT_LEADERBOARD_SORT,
  });
  const [open, setOpen] = useState<OpenFilter>();
  return {
    filters,
    open,
    setOpen,
    // Merges into the latest state: { sort: 'roi' } keeps type and timeframe, and two changes
    // before a render both count.
    change: (next: Partial<LeaderboardFilters>) => setFilters((known) => ({ ...known, ...next })),
  };
}
