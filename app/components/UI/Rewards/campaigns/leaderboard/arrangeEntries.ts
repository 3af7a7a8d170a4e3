export type LeaderboardEntry = {
  rank: number;
  referralCode: string;
  /** The value that the entries are ranked by. */
  value: number;
  isQualified: boolean;
  hasCrown?: boolean;
};

/** The member's own rank, with the neighbouring entries. */
export type LeaderboardPlace = { rank: number; neighbors: LeaderboardEntry[] };

export type LeaderboardItem = { kind: 'entry'; entry: LeaderboardEntry; isOwn: boolean } | { kind: 'separator' };

/** Returns the first `topCount` entries, then the member's own entry among its neighbours. */
export function arrangeEntries({
  entries,
  place,
  topCount,
  reach,
}: {
  entries: readonly LeaderboardEntry[];
  place: LeaderboardPlace | null;
  topCount: number;
  /** The number of neighbours on each side. */
  reach: number;
}): LeaderboardItem[] {
  const own = place?.neighbors.find(({ rank }) => rank === place.rank);
  const toItem = (entry: LeaderboardEntry): LeaderboardItem => ({
    kind: 'entry',
    entry,
    isOwn: entry.referralCode === own?.referralCode,
  });
  const top = putInPlace(entries, own).slice(0, topCount);
  const lastRank = top.at(-1)?.rank ?? 0;
  const around = (place?.neighbors ?? []).filter(
    ({ rank }) => rank > lastRank && Math.abs(rank - (own?.rank ?? 0)) <= reach,
  );
  const isApart = top.length > 0 && around.length > 0 && around[0]!.rank > lastRank + 1;
  return [...top.map(toItem), ...(isApart ? [{ kind: 'separator' } as const] : []), ...around.map(toItem)];
}

/**
 * Moves the member's entry to its present rank. The list may be some minutes older, and would show another entry
 * there, or the member twice.
 */
function putInPlace(entries: readonly LeaderboardEntry[], own: LeaderboardEntry | undefined) {
  const isOwn = ({ referralCode }: LeaderboardEntry) => referralCode === own?.referralCode;
  if (!own || entries.find(isOwn)?.rank === own.rank) return entries;
  const others = entries.filter((entry) => !isOwn(entry));
  if (own.rank > others.length + 1) return others;
  return others.toSpliced(own.rank - 1, 0, own).map((entry, index) => ({ ...entry, rank: index + 1 }));
}
