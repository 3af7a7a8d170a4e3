import { strings } from '~/locales/i18n';
import { FEED_TITLES, MAX_ITEMS_PER_SECTION, SEARCH_FEEDS, type SearchFeedId } from './feeds';
import type { SearchSections } from './useExploreSearch';

export type ListEntry =
  | { type: 'header'; feedId: SearchFeedId; title: string; isFirstHeader: boolean }
  | { type: 'skeleton'; feedId: SearchFeedId }
  | { type: 'result'; feedId: SearchFeedId; data: unknown; sectionIndex: number };

/** The search results from top to bottom. A feed without results has no section. */
export function listEntries(sections: SearchSections): ListEntry[] {
  const shown = SEARCH_FEEDS.filter((feedId) => sections[feedId].isLoading || sections[feedId].items.length > 0);
  return shown.flatMap((feedId, index): ListEntry[] => {
    const { items, isLoading } = sections[feedId];
    const results = items
      .slice(0, MAX_ITEMS_PER_SECTION)
      .map((data, sectionIndex) => ({ type: 'result' as const, feedId, data, sectionIndex }));
    return [
      { type: 'header', feedId, title: strings(FEED_TITLES[feedId]), isFirstHeader: index === 0 },
      ...(isLoading && results.length === 0 ? [{ type: 'skeleton' as const, feedId }] : results),
    ];
  });
}
