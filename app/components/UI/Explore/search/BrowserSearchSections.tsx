import { SectionHeader, Spinner } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { DEFAULT_TAB } from '../tabs/tabNames';
import { FEED_TITLES, MAX_ITEMS_PER_SECTION, type SearchFeedId } from './feeds';
import { SearchResultRow } from './SearchResultRow';
import { useExploreSearch } from './useExploreSearch';

const FEEDS = ['tokens', 'stocks', 'perps', 'predictions'] as const satisfies readonly SearchFeedId[];

/** Search results other than web pages. Each opens its own screen. */
export function BrowserSearchSections({ text }: { text: string }) {
  const sections = useExploreSearch(text);
  return FEEDS.map((feedId) => {
    const { items, isLoading } = sections[feedId];
    if (items.length === 0 && !isLoading) return null;
    return (
      <View key={feedId} testID={`browser-search-${feedId}`}>
        <SectionHeader
          title={strings(FEED_TITLES[feedId])}
          endAccessory={isLoading ? <Spinner testID="loading-indicator" /> : null}
        />
        {items.slice(0, MAX_ITEMS_PER_SECTION).map((item, index) => (
          <SearchResultRow key={keyOf(item)} feedId={feedId} item={item} index={index} tabName={DEFAULT_TAB} />
        ))}
      </View>
    );
  });
}

/** Identifies a result of any kind within its section. */
export function keyOf(item: unknown): string {
  const { assetId, symbol, id } = item as { assetId?: string; symbol?: string; id?: string };
  return assetId ?? id ?? symbol ?? '';
}
