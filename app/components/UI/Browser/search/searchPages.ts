import Fuse from 'fuse.js';

export const UrlAutocompleteCategory = {
  Recents: 'recents',
  Favorites: 'favorites',
  Sites: 'sites',
} as const;
export type UrlAutocompleteCategory = (typeof UrlAutocompleteCategory)[keyof typeof UrlAutocompleteCategory];

export type PageResult = { category: UrlAutocompleteCategory; name: string; url: string };

const MAX_RECENTS = 5;
const ORDERED_CATEGORIES = [UrlAutocompleteCategory.Recents, UrlAutocompleteCategory.Favorites] as const;

const HISTORY_SEARCH_OPTIONS = {
  shouldSort: true,
  threshold: 0.4,
  location: 0,
  distance: 100,
  minMatchCharLength: 1,
  keys: [
    { name: 'name', weight: 0.5 },
    { name: 'url', weight: 0.5 },
  ],
};
const MAX_PATTERN_LENGTH = 32;

/**
 * The visited pages and favorites that match a typed text. Without a text, the latest visited pages and all favorites.
 */
export function searchPages(
  pages: readonly PageResult[],
  typed: string,
): { category: (typeof ORDERED_CATEGORIES)[number]; pages: PageResult[] }[] {
  const text = typed.trim().slice(0, MAX_PATTERN_LENGTH);
  const found = text ? new Fuse(pages, HISTORY_SEARCH_OPTIONS).search(text).map(({ item }) => item) : pages;
  return ORDERED_CATEGORIES.map((category) => {
    const ofCategory = found.filter((page) => page.category === category);
    return { category, pages: category === 'recents' ? ofCategory.slice(0, MAX_RECENTS) : ofCategory };
  }).filter((section) => section.pages.length > 0);
}
