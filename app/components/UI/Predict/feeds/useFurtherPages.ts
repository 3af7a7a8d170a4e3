import { useEffect, useEffectEvent, useState } from 'react';

/** So many pages in a row may bring nothing to show. A filter that fits nothing would have the whole venue read. */
const MOST_VAIN_PAGES = 5;

type Pages = {
  shownCount: number;
  isReading: boolean;
  hasNextPage: boolean;
  hasFailed: boolean;
  fetchNextPage?: () => unknown;
};

/** Reads on by itself while pages bring nothing that can be shown, and then leaves it to the user. */
export function useFurtherPages({ shownCount, isReading, hasNextPage, hasFailed, fetchNextPage }: Pages) {
  const [vain, setVain] = useState({ shownCount: 0, pages: 0 });
  const canReadOn = hasNextPage && !hasFailed && fetchNextPage !== undefined;
  const judgePage = useEffectEvent(() => {
    if (isReading || !canReadOn) return;
    const pages = shownCount > vain.shownCount ? 0 : vain.pages + 1;
    setVain({ shownCount, pages });
    if (pages > 0 && pages <= MOST_VAIN_PAGES) void fetchNextPage();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: a page that has come, or come after all, is the reason
  useEffect(() => judgePage(), [isReading, hasFailed]);
  const hasGivenUp = vain.pages > MOST_VAIN_PAGES;
  return {
    isReadingOn: canReadOn && !hasGivenUp,
    /** Given where the user decides whether it goes on. */
    readOn:
      canReadOn && hasGivenUp
        ? () => {
            setVain({ shownCount, pages: 0 });
            void fetchNextPage();
          }
        : undefined,
  };
}
