import { useEffect, useEffectEvent, useState } from 'react';

/** Stops after this many pages in a row without a match; otherwise a filter without matches would load every market. */
const MOST_VAIN_PAGES = 5;

type Pages = {
  /** The number of pages read so far. */
  pageCount: number;
  shownCount: number;
  canReadOn: boolean;
  fetchNextPage?: () => unknown;
};

/** Loads further pages automatically while they contain nothing to show, up to a limit. After that the user decides. */
export function useFurtherPages({ pageCount, shownCount, canReadOn, fetchNextPage }: Pages) {
  const [latestGain, setLatestGain] = useState({ pageCount: 0, shownCount: 0 });
  const hasGivenUp = pageCount - latestGain.pageCount > MOST_VAIN_PAGES;
  const judgePage = useEffectEvent(() => {
    if (shownCount > latestGain.shownCount) setLatestGain({ pageCount, shownCount });
    else if (pageCount > 0 && canReadOn && !hasGivenUp) void fetchNextPage?.();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each page is checked once
  useEffect(() => judgePage(), [pageCount]);
  const readOn = () => {
    setLatestGain({ pageCount, shownCount });
    void fetchNextPage?.();
  };
  return {
    isReadingOn: canReadOn && !hasGivenUp,
    /** Set when the user has to decide whether to load more. */
    readOn: canReadOn && hasGivenUp ? readOn : undefined,
  };
}
