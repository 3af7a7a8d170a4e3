import { Spinner, TabEmptyState, TextButton, useTailwind } from '@nembra/design-system';
import { useCallback, useRef, useState } from 'react';
import { RefreshControl, SectionList, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSelector } from 'react-redux';
import { useRefresh } from '~/hooks/useRefresh';
import { strings } from '~/locales/i18n';
import { selectFollowingProfileIds, selectSocialLeaderboardPerpsEnabled } from '~/selectors/socialLeaderboard';
import { SwapBridgeNavigationLocation } from '~/util/swaps';
import type { PageProps } from '../frame/useTitleMotion';
import { useTraderNavigation } from '../frame/useTraderNavigation';
import { FilterSelector } from '../leaderboard/FilterSelector';
import { TYPE_FILTER_LABEL_KEY, TYPE_FILTER_OPTIONS, type TypeFilter } from '../leaderboard/filters';
import { TypeFilterSheet } from '../leaderboard/LeaderboardFilterSheets';
import { FailureNote } from '../parts/FailureNote';
import { StaleNote } from '../parts/StaleNote';
import { FeedViewSelectorsIDs as ids, TypeFilterSelectorsIDs } from '../testIds';
import { useBuyToken } from '../trade/useBuyToken';
import { type Tradable, useTradable } from '../trade/useTradable';
import { DayHeader } from './DayHeader';
import { FeedAudienceToggle } from './FeedAudienceToggle';
import { FeedItemRow, type FeedItemRowProps, FeedItemRowSkeleton } from './FeedItemRow';
import type { DaySection, FeedRow } from './feedRows';
import { useFeedTrade } from './useFeedTrade';
import { type FeedAudience, useTraderFeed } from './useTraderFeed';

const AnimatedSectionList = Animated.createAnimatedComponent(SectionList<FeedRow, DaySection<FeedRow>>);
const PLACES = [1, 2, 3, 4, 5];
const SOURCE = 'trader_feed';

export function FeedView({ onScroll, topInset, onFindTraders }: PageProps & { onFindTraders: () => void }) {
  const tw = useTailwind();
  const followsNobody = useSelector(selectFollowingProfileIds).length === 0;
  const [audience, setAudience] = useState<FeedAudience>(followsNobody ? 'all' : 'following');
  const [filter, setFilter] = useState<TypeFilter>('all');
  const [isChoosingType, setChoosingType] = useState(false);
  const feed = useTraderFeed(audience, filter);
  const { isRefreshing, refresh } = useRefresh(feed.refresh);
  const tradable = useTradable();
  const actions = useRowActions(audience, filter);

  const header = (
    <View style={[tw('gap-3 px-6 pb-2'), { paddingTop: topInset + 12 }]}>
      <View style={tw('flex-row flex-wrap items-center justify-between gap-2')}>
        <FeedAudienceToggle audience={audience} onChange={setAudience} />
        <TypeSelector value={filter} onOpen={() => setChoosingType(true)} />
      </View>
      {feed.isStale ? <StaleNote onRetry={() => void feed.refresh()} /> : null}
    </View>
  );
  const scrolling = {
    onScroll,
    scrollEventThrottle: 16,
    showsVerticalScrollIndicator: false,
    refreshControl: <RefreshControl refreshing={isRefreshing} onRefresh={refresh} progressViewOffset={topInset} />,
  };

  return (
    <View style={tw('flex-1')} testID={ids.CONTAINER}>
      {feed.isLoading ? (
        <Animated.ScrollView {...scrolling} testID={ids.LOADING}>
          {header}
          {PLACES.map((place) => (
            <FeedItemRowSkeleton key={place} />
          ))}
        </Animated.ScrollView>
      ) : (
        <AnimatedSectionList
          {...scrolling}
          sections={feed.sections}
          keyExtractor={({ id }) => id}
          renderItem={({ item }) => <FeedItemRow row={item} isTradable={isTradable(item, tradable)} {...actions} />}
          renderSectionHeader={({ section }) => <DayHeader label={section.dateLabel} />}
          ItemSeparatorComponent={Separator}
          ListHeaderComponent={header}
          ListFooterComponent={<Footer feed={feed} />}
          ListEmptyComponent={
            feed.hasFailed ? (
              <FailureNote
                onRetry={() => void feed.refresh()}
                testID={ids.ERROR_STATE}
                retryTestID={ids.RETRY_BUTTON}
              />
            ) : (
              <EmptyFeed
                feed={feed}
                isMissingFollows={audience === 'following' && followsNobody}
                {...{ onFindTraders }}
              />
            )
          }
          stickySectionHeadersEnabled={false}
          onEndReached={feed.loadMore}
          onEndReachedThreshold={0.5}
          contentContainerStyle={tw('grow pb-12')}
          testID={ids.LIST}
        />
      )}
      {isChoosingType ? (
        <TypeFilterSheet value={filter} onChange={setFilter} onClose={() => setChoosingType(false)} />
      ) : null}
    </View>
  );
}

function isTradable(row: FeedRow, { isChainServed, findMarket }: Tradable): boolean {
  return row.type === 'spot' ? isChainServed(row.chain) : findMarket(row.tradeSymbol) !== undefined;
}

/** Returns stable functions, so that a row only re-renders when its own data change. */
function useRowActions(audience: FeedAudience, filter: TypeFilter): Omit<FeedItemRowProps, 'row' | 'isTradable'> {
  const { openPosition, openTrader } = useTraderNavigation();
  const buy = useBuyToken(SwapBridgeNavigationLocation.FollowTradingFeedScreen);
  const trade = useFeedTrade({
    audience,
    filter,
    onQuickBuy: (target) => void buy(target, { source: SOURCE, originalEntryPoint: SOURCE }),
  });
  const latestTrade = useRef(trade);
  latestTrade.current = trade;
  const onTrade = useCallback((row: FeedRow) => latestTrade.current(row), []);
  const onTrader = useCallback((row: FeedRow) => openTrader(row.traderId, SOURCE), [openTrader]);
  const onPosition = useCallback(
    ({ positionId }: FeedRow) => positionId && openPosition(positionId, SOURCE),
    [openPosition],
  );
  return { onTrade, onTrader, onPosition };
}

function TypeSelector({ value, onOpen }: { value: TypeFilter; onOpen: () => void }) {
  const hasPerps = useSelector(selectSocialLeaderboardPerpsEnabled);
  return hasPerps ? (
    <FilterSelector
      title="social_leaderboard.type_filter.title"
      options={TYPE_FILTER_OPTIONS}
      labels={TYPE_FILTER_LABEL_KEY}
      value={value}
      onOpen={onOpen}
      selectorTestID={TypeFilterSelectorsIDs.SELECTOR}
    />
  ) : null;
}

const Separator = () => <View style={{ height: 8 }} />;

type Feed = ReturnType<typeof useTraderFeed>;

// All footers have the same height: the list loads more when its length changes, and would do so at every change of the
// footer.
const FOOTER = 'h-20 items-center justify-center';

function Footer({ feed: { hasFailed, isLoadingMore, hasNextPage, loadMore } }: { feed: Feed }) {
  const tw = useTailwind();
  if (isLoadingMore) {
    return (
      <View style={tw(FOOTER)} testID={ids.FOOTER_LOADING}>
        <Spinner />
      </View>
    );
  }
  // When the list scrolls, more is loaded automatically. The button is for a filter that leaves too few rows to scroll.
  return hasNextPage && !hasFailed ? (
    <View style={tw(FOOTER)}>
      <TextButton onPress={loadMore} testID={ids.LOAD_MORE_BUTTON}>
        {strings('social_leaderboard.feed_view.load_more')}
      </TextButton>
    </View>
  ) : null;
}

type EmptyProps = { feed: Feed; isMissingFollows: boolean; onFindTraders: () => void };

function EmptyFeed({ feed, isMissingFollows, onFindTraders }: EmptyProps) {
  if (feed.rows.length > 0) {
    return (
      <TabEmptyState
        twClassName="self-center py-12"
        description={strings('social_leaderboard.feed_view.type_empty')}
        testID={ids.TYPE_EMPTY_STATE}
      />
    );
  }
  return (
    <TabEmptyState
      twClassName="self-center py-12"
      description={strings(
        isMissingFollows ? 'social_leaderboard.feed_view.nobody_followed' : 'social_leaderboard.feed_view.empty',
      )}
      actionButtonText={strings('social_leaderboard.feed_view.find_traders')}
      onAction={isMissingFollows ? onFindTraders : undefined}
      testID={ids.EMPTY_STATE}
    />
  );
}
