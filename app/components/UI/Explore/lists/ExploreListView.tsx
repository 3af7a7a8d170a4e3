/*
 * Lays out a full list: a header, optional filters that stay in place, and below them either a
 * skeleton or a recycled list with pull-to-refresh. The caller owns the query and the feed and
 * passes rows that already fit the search. This component reads `header.query` only to choose what
 * an empty list says.
 */
import { Screen, TabEmptyState, useTailwind } from '@nembra/design-system';
import type { ComponentProps, ReactElement, ReactNode } from 'react';
import { RefreshControl, View } from 'react-native';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { TokenListSkeleton } from '~/components/UI/Tokens';
import { useRefresh } from '~/hooks/useRefresh';
import { strings } from '~/locales/i18n';
import { EmptySearchResultState } from './EmptySearchResultState';
import { TrendingListHeader, type TrendingListHeaderProps } from './TrendingListHeader';

type ExploreListViewProps<Item> = {
  header: TrendingListHeaderProps;
  /**
   * `isLoading` replaces the whole list, banner included, even if `data` has items. `isError`
   * matters only while `data` is empty, so rows that are present stay visible after a failure.
   */
  feed: { data: readonly Item[]; isLoading: boolean; isError: boolean; refetch: () => Promise<unknown> };
  /**
   * Must be unique and stable per item, since the list identifies its rows by it.
   */
  keyExtractor: (item: Item) => string;
  renderRow: (item: Item, index: number) => ReactElement;
  /** Stays visible above the list. */
  filters?: ReactNode;
  /** Scrolls away with the first rows. */
  banner?: ReactNode;
} & Pick<ComponentProps<typeof Screen>, 'testID'>;

/** The full list of a section of Explore, with a search. */
export function ExploreListView<Item>({
  header,
  feed: { data, isLoading, isError, refetch },
  keyExtractor,
  renderRow,
  filters,
  banner,
  testID,
}: ExploreListViewProps<Item>) {
  const tw = useTailwind();
  // The wrapper drops the result of `refetch` but awaits it, so the promise that `useRefresh` gets
  // settles together with the request.
  const { isRefreshing, refresh } = useRefresh(async () => void (await refetch()));
  // An empty list has three cases. An error comes first and offers a retry, even during a search;
  // a query with text then shows the search message; otherwise the list says that nothing is
  // there, without an action. A query of spaces only, such as "  ", counts as no search.
  return (
    <Screen isScrollable={false} hasGutter={false} header={<TrendingListHeader {...header} />} testID={testID}>
      {filters}
      {isLoading ? (
        <View style={tw('px-6')}>
          <TokenListSkeleton />
        </View>
      ) : (
        <RecycledList
          data={data}
          keyExtractor={keyExtractor}
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          contentContainerStyle={tw('pb-8')}
          refreshControl={<RefreshControl refreshing={isRefreshing} onRefresh={refresh} />}
          ListHeaderComponent={banner ? <View style={tw('px-6')}>{banner}</View> : null}
          ListEmptyComponent={
            header.query?.trim() && !isError ? (
              <EmptySearchResultState />
            ) : (
              <TabEmptyState
                twClassName="self-center px-6 py-12"
                description={strings(isError ? 'trending.load_failed' : 'trending.nothing_there')}
                actionButtonText={strings('trending.try_again')}
                onAction={isError ? refetch : undefined}
              />
            )
          }
          renderItem={({ item, index }) => <View style={tw('px-6')}>{renderRow(item, index)}</View>}
        />
      )}
    </Screen>
  );
}
