import { useEffect, useEffectEvent, useState } from 'react';

/** So many pages in a row may bring nothing to show. A filter that fits nothing would have the whole venue read. */
const MOST_VAIN_PAGES = 5;

type Pages = {
  /** Those that have been read. */
  pageCount: number;
  shownCount: number;
  canReadOn: boolean;
  fetchNextPage?: () => unknown;
};

/** Reads on by itself while pages bring nothing that can be shown, and then leaves it to the user. */
export function useFurtherPages({ pageCount, shownCount, canReadOn, fetchNextPage }: Pages) {
  const [latestGain, setLatestGain] = useState({ pageCount: 0, shownCount: 0 });
  const hasGivenUp = pageCount - latestGain.pageCount > MOST_VAIN_PAGES;
  const judgePage = useEffectEvent(() => {
    if (shownCount > latestGain.shownCount) setLatestGain({ pageCount, shownCount });
    else if (pageCount > 0 && canReadOn && !hasGivenUp) void fetchNextPage?.();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each page is judged once
  useEffect(() => judgePage(), [pageCount]);
  const readOn = () => {
    setLatestGain({ pageCount, shownCount });
    void fetchNextPage?.();
  };
  return {
    isReadingOn: canReadOn && !hasGivenUp,
    /** Given where the user decides whether it goes on. */
    readOn: canReadOn && hasGivenUp ? readOn : undefined,
  };
}
