import type { ReactElement, ReactNode } from 'react';
import { View } from 'react-native';
import { TokenListSkeleton } from '~/components/UI/Tokens';
import { ExploreSectionHeader, type ExploreSectionHeaderProps } from './ExploreSectionHeader';
import { useIsEmptySection } from './ExploreSectionList';

type FeedSectionProps<Item> = ExploreSectionHeaderProps & { data: readonly Item[]; isLoading: boolean };

/** A header with what a feed has below it. Where the feed has nothing, neither is there. */
export function ExploreFeedSection<Item>({
  data,
  isLoading,
  children,
  ...header
}: FeedSectionProps<Item> & { children: ReactNode }) {
  const isEmpty = !isLoading && data.length === 0;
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

/** A feed whose entries stand below each other. */
export function ExploreRowsSection<Item>({ renderRow, ...section }: RowsSectionProps<Item>) {
  return (
    <ExploreFeedSection {...section}>
      {section.isLoading ? <TokenListSkeleton /> : null}
      {section.data.map(renderRow)}
    </ExploreFeedSection>
  );
}
