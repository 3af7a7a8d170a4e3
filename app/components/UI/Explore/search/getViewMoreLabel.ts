import { strings } from '~/locales/i18n';
import { LOCAL_SEARCH_FEEDS, MAX_ITEMS_PER_SECTION } from './feeds';

/** Label of the button that opens all results of a section. Undefined when they are all visible. */
export function getViewMoreLabel(feedId: string, itemCount: number, query: string, total?: number): string | undefined {
  if (!query.trim()) return strings('trending.view_all');
  const viewMore = (count: number) => strings('trending.view_x_more', { count });
  if (total !== undefined) {
    return total > MAX_ITEMS_PER_SECTION ? viewMore(total - Math.min(itemCount, MAX_ITEMS_PER_SECTION)) : undefined;
  }
  const hidden = itemCount - MAX_ITEMS_PER_SECTION;
  if (hidden <= 0) return undefined;
  return LOCAL_SEARCH_FEEDS.has(feedId) ? viewMore(hidden) : strings('trending.view_all');
}
