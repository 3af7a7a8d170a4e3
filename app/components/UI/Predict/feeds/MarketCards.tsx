/*
 * Shows prediction markets as a recycled, paged list, or one of the states that stand in for it.
 * The order of the checks matters: loading comes first, then an empty list with its error or its
 * text, and only then the cards, with progress and errors moved to the footer. Further pages come
 * in by two paths, by scrolling near the end and through useFurtherPages, whose readOn drives the
 * button. The feed view and the search overlay both render this component and own the query behind
 * it.
 */
import { Spinner, Text, TextButton, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { PredictMarketRecord } from '@nembra/predict-controller';
import { useCallback } from 'react';
import { View } from 'react-native';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { strings } from '~/locales/i18n';
import { PredictMarketCard } from '../cards/PredictMarketCard';
import { PredictMarketCardSkeleton } from '../cards/PredictMarketCardSkeleton';
import type { PredictEntryPoint } from '../entry/entryPoint';
import { PredictOfflineState } from '../parts/PredictOfflineState';
import { PredictFeedViewSelectorsIDs as ids } from '../testIds';
import { getStretch } from '../upDown/stretch';
import { useFurtherPages } from './useFurtherPages';

/**
 * Serve only as React keys, one for each skeleton card.
 */
const PLACEHOLDERS = ['one', 'two', 'three', 'four'];

type Props = {
  markets: readonly PredictMarketRecord[];
  isLoading: boolean;
  error: Error | null;
  refetch: () => unknown;
  /**
   * Paging is optional. Without these props hasNextPage counts as false, so reaching the end loads
   * nothing and a retry calls refetch.
   */
  fetchNextPage?: () => unknown;
  pageCount?: number;
  hasNextPage?: boolean;
  isFetchingNextPage?: boolean;
  /** Shown when the list is empty. */
  emptyText: string;
  entryPoint?: PredictEntryPoint;
  predictFeedTab?: string;
  hasRoomAbove?: boolean;
};

/** A list of market cards, including its loading, error and empty states. */
export function MarketCards({
  markets,
  isLoading,
  error,
  refetch,
  fetchNextPage,
  pageCount = 0,
  hasNextPage = false,
  isFetchingNextPage,
  emptyText,
  entryPoint,
  predictFeedTab,
  hasRoomAbove,
}: Props) {
  const tw = useTailwind();
  // The page count and the number of cards go in separately because a caller such as
  // PredictFeedView removes markets after loading, so a page can arrive without adding a card. An
  // error turns canReadOn off, which leaves the next attempt to the retry button.
  const { isReadingOn, readOn } = useFurtherPages({
    pageCount,
    shownCount: markets.length,
    canReadOn: hasNextPage && error === null,
    fetchNextPage,
  });
  // With a next page outstanding, a retry asks for that page and leaves the loaded ones alone;
  // otherwise it loads the list again.
  const retry = () => (hasNextPage ? fetchNextPage?.() : refetch());
  const renderItem = useCallback(
    ({ item }: { item: PredictMarketRecord }) => (
      <View style={PADDED}>
        <PredictMarketCard
          market={item}
          entryPoint={entryPoint}
          predictFeedTab={predictFeedTab}
          testID={`predict-market-card-${item.id}`}
        />
      </View>
    ),
    [entryPoint, predictFeedTab],
  );
  // An empty list that is still reading on counts as loading, so the empty text doesn't appear
  // before the further pages have been looked at.
  if (isLoading || (markets.length === 0 && isReadingOn)) {
    return (
      <View style={tw('px-6', hasRoomAbove && 'pt-2')} testID={ids.LOADING_STATE}>
        {PLACEHOLDERS.map((place) => (
          <PredictMarketCardSkeleton key={place} />
        ))}
      </View>
    );
  }
  if (markets.length === 0) {
    return error ? (
      <PredictOfflineState onRetry={retry} testID={ids.ERROR_STATE} />
    ) : (
      <View style={tw('items-center px-6 py-12')} testID={ids.EMPTY_STATE}>
        <Text variant={TextVariant.BodyMd} color={TextColor.TextAlternative} style={tw('text-center')}>
          {emptyText}
        </Text>
        {readOn ? <ReadOnButton onPress={readOn} /> : null}
      </View>
    );
  }
  return (
    <RecycledList
      data={markets}
      renderItem={renderItem}
      keyExtractor={({ id }) => id}
      getItemType={typeOf}
      onEndReached={() => {
        // The end can be reached again while a page is still loading, and this check keeps that
        // from asking for another.
        if (hasNextPage && !isFetchingNextPage) void fetchNextPage?.();
      }}
      onEndReachedThreshold={0.7}
      ListFooterComponent={
        isFetchingNextPage ? (
          <View style={tw('items-center py-4')}>
            <Spinner />
          </View>
        ) : error ? (
          <PredictOfflineState onRetry={retry} />
        ) : readOn ? (
          <View style={tw('items-center')}>
            <ReadOnButton onPress={readOn} />
          </View>
        ) : null
      }
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
      contentContainerStyle={tw('pb-8', hasRoomAbove && 'pt-2')}
      testID={ids.MARKET_LIST}
    />
  );
}

/**
 * Used both in the empty state and in the footer. The two are never rendered together, so the test
 * ID stays unique.
 */
function ReadOnButton({ onPress }: { onPress: () => void }) {
  return (
    <TextButton twClassName="min-h-11" onPress={onPress} testID={ids.READ_ON_BUTTON}>
      {strings('predict.feed.show_more')}
    </TextButton>
  );
}

/**
 * Rows are recycled among items of the same type, so markets with different layouts need different
 * names. The first match wins: a market without a stretch but with a game and three outcomes is
 * 'game', not 'multiple'.
 */
const typeOf = (market: PredictMarketRecord) => {
  if (getStretch(market)) return 'stretch';
  if (market.game) return 'game';
  return market.outcomes.length > 1 ? 'multiple' : 'single';
};

const PADDED = { paddingHorizontal: 24 };

export const describeEmptyCategory = (category: string) => strings('predict.search_empty_state', { category });
