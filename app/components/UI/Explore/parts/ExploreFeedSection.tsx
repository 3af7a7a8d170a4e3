/*
 * Wraps the content of a feed in a section header and hides both once the feed has loaded without
 * items. `ExploreRowsSection` builds on the general section and supplies rows and a loading
 * skeleton as its content.
 */
import type { ReactElement, ReactNode } from 'react';
import { View } from 'react-native';
import { TokenListSkeleton } from '~/components/UI/Tokens';
import { ExploreSectionHeader, type ExploreSectionHeaderProps } from './ExploreSectionHeader';
import { useIsEmptySection } from './ExploreSectionList';

type FeedSectionProps<Item> = ExploreSectionHeaderProps & { data: readonly Item[]; isLoading: boolean };

/** A header with the content of a feed. Hidden while the feed is empty. */
export function ExploreFeedSection<Item>({
  data,
  isLoading,
  children,
  ...header
}: FeedSectionProps<Item> & { children: ReactNode }) {
  // A feed that is still loading isn't empty yet, so its header stays above the skeleton.
  const isEmpty = !isLoading && data.length === 0;
  // Must come before the early return: hooks have to run on each render, and the list needs the
  // report when nothing is rendered.
  useIsEmptySection(isEmpty);
  if (isEmpty) return null;
  return (
    <View>
      <ExploreSectionHeader {...header} />
      {children}
    </View>
  );
}

type RowsSectionProps<Item> = FeedSectionProps<Item> & { renderRow: (item: Item, index: number) => ReactElement };

/** A feed whose items are listed as rows. */
export function ExploreRowsSection<Item>({ renderRow, ...section }: RowsSectionProps<Item>) {
  // If a feed reloads while it has data, the skeleton appears above the present rows. `renderRow`
  // must put a key on its element, as none is added here.
  return (
    <ExploreFeedSection {...section}>
      {section.isLoading ? <TokenListSkeleton /> : null}
      {section.data.map(renderRow)}
    </ExploreFeedSection>
  );
}
