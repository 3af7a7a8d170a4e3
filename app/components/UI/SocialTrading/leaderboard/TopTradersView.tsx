/*
 * Loads the ranked traders for the chosen filters and shows them in one scrolling list, with
 * filters, notes and cards in its header. The filters feed useTopTraders, whose result is split on
 * each render into `best` for the cards and the rest for the rows, so no trader appears in both. A
 * pull to refresh and the retry buttons run the same `readAgain`. Scroll events go out through
 * `onScroll`, while `topInset` keeps the content clear of the title.
 */
import { TabEmptyState, useIsTextEnlarged, useTailwind } from '@nembra/design-system';
import { useCallback } from 'react';
import { RefreshControl, useWindowDimensions, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { useRefresh } from '~/hooks/useRefresh';
import { strings } from '~/locales/i18n';
import { hydrateSocialFollowing } from '../follow/hydrateSocialFollowing';
import { renewAnswers } from '../frame/renewAnswers';
import type { PageProps } from '../frame/useTitleMotion';
import { useTraderNavigation } from '../frame/useTraderNavigation';
import { FailureNote } from '../parts/FailureNote';
import { StaleNote } from '../parts/StaleNote';
import { TopTradersViewSelectorsIDs as ids } from '../testIds';
import { LeaderboardFilterRow, LeaderboardFilterSheets } from './LeaderboardFilterSheets';
import { isTopRank, type RankedTrader } from './ranking';
import { TopTraderCard, TopTraderCardSkeleton } from './TopTraderCard';
import { ROOM_FOR_FIGURE, TraderRow, TraderRowSkeleton } from './TraderRow';
import { useLeaderboardFilters } from './useLeaderboardFilters';
import { usePrefetchTraderProfiles } from './usePrefetchTraderProfiles';
import { useTopTraders } from './useTopTraders';

/**
 * Created once, outside the component: a new component type on each render would make React
 * remount the list and lose its scroll position. The animated wrapper is needed because `onScroll`
 * is a Reanimated handler.
 */
const AnimatedList = Animated.createAnimatedComponent(RecycledList<RankedTrader>);
/**
 * Keys for the placeholders: all six for rows, the first three for cards.
 */
const PLACES = [1, 2, 3, 4, 5, 6];
const ROW = { paddingHorizontal: 24 };

/** The leaderboard: the top three in cards, the others in rows below. */
export function TopTradersView({ onScroll, topInset }: PageProps) {
  const tw = useTailwind();
  const { openTrader } = useTraderNavigation();
  const control = useLeaderboardFilters();
  const { sort } = control.filters;
  const { traders, isLoading, hasFailed, isStale, refetch } = useTopTraders(control.filters);
  usePrefetchTraderProfiles(traders);
  // The order matters: the cache is cleared first, or the reads could be answered from it. The
  // traders and the followed accounts are then read in parallel, and the refresh lasts until both
  // are done.
  const readAgain = useCallback(async () => {
    await renewAnswers();
    await Promise.all([refetch(), hydrateSocialFollowing()]);
  }, [refetch]);
  const { isRefreshing, refresh } = useRefresh(readAgain);
  // Keeps its identity between renders, so the memoized cards and rows aren't drawn again without
  // need.
  const open = useCallback((traderId: string) => openTrader(traderId, 'leaderboard'), [openTrader]);
  // Depends on `sort`, because a new sort order must redraw the rows with another figure.
  const renderItem = useCallback(
    ({ item }: { item: RankedTrader }) => (
      <View style={ROW}>
        <TraderRow trader={item} sort={sort} onPress={open} />
      </View>
    ),
    [sort, open],
  );
  const { width } = useWindowDimensions();
  // With enlarged text or in a narrow window, three cards side by side would cut off the figures.
  const hasCards = !useIsTextEnlarged() && width >= ROOM_FOR_FIGURE;
  // Without cards `best` is empty, so the top three stay in the list as rows. At a width of 390
  // all traders are rows; at 412 with normal text, ranks 1 to 3 become cards and the rows start at
  // rank 4.
  const best = traders.filter(({ rank }) => hasCards && isTopRank(rank));

  // The empty component appears whenever there are no rows, which is also the case when all
  // traders fit in the cards. With two traders, both in cards, `best.length` is 2 and the text
  // that nobody was found stays away. Loading is tested before failure, so a first load shows
  // placeholders. `topInset` is used twice: as padding above the filters and as the offset of the
  // refresh spinner, which would otherwise be hidden behind the title.
  return (
    <View style={tw('flex-1')}>
      <AnimatedList
        data={traders.filter((trader) => !best.includes(trader))}
        renderItem={renderItem}
        keyExtractor={({ profileId }) => profileId}
        onScroll={onScroll}
        scrollEventThrottle={16}
        // Keeps the list at its top when the data have loaded.
        maintainVisibleContentPosition={{ disabled: true }}
        showsVerticalScrollIndicator={false}
        refreshControl={<RefreshControl refreshing={isRefreshing} onRefresh={refresh} progressViewOffset={topInset} />}
        contentContainerStyle={tw('pb-12')}
        ListHeaderComponent={
          <View style={[tw('gap-3 pb-2'), { paddingTop: topInset + 12 }]}>
            <LeaderboardFilterRow control={control} />
            {isStale ? (
              <View style={ROW}>
                <StaleNote onRetry={() => void readAgain()} />
              </View>
            ) : null}
            {(isLoading && hasCards) || best.length > 0 ? (
              <View style={tw('flex-row gap-2 px-6')}>
                {best.map((trader) => (
                  <TopTraderCard key={trader.profileId} trader={trader} sort={sort} onPress={open} />
                ))}
                {isLoading ? PLACES.slice(0, 3).map((place) => <TopTraderCardSkeleton key={place} />) : null}
              </View>
            ) : null}
          </View>
        }
        ListEmptyComponent={
          isLoading ? (
            <View style={ROW}>
              {PLACES.map((place) => (
                <TraderRowSkeleton key={place} />
              ))}
            </View>
          ) : hasFailed ? (
            <FailureNote onRetry={() => void readAgain()} />
          ) : best.length === 0 ? (
            <TabEmptyState twClassName="self-center py-12" description={strings('social_leaderboard.nobody')} />
          ) : null
        }
        testID={ids.LIST}
      />
      <LeaderboardFilterSheets control={control} />
    </View>
  );
}
