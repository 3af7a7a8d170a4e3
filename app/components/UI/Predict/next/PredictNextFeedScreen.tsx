/*
 * Shows the feeds of one league as tabs, each with an endless list of event cards. The navigation
 * parameters choose the league and the first tab; the tab's feed id then drives a paged query
 * whose pages are merged into one list. Changing the tab mounts a fresh list for the other feed,
 * so scroll position and measurement are not carried over. Loading, emptiness and failure replace
 * the list only while it has no events.
 */
import { HeaderStandard, Screen, Spinner, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import {
  KALSHI_VENUE_ID,
  marketDataQueries,
  type NextVenueEvent,
  type NextVenueStatus,
} from '@nembra/predict-controller';
import { useQuery } from '@tanstack/react-query';
import { useCallback, useMemo, useState } from 'react';
import { View } from 'react-native';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { TabsBar } from '~/component-library/components/Tabs/TabsBar';
import { strings } from '~/locales/i18n';
import { useParams } from '~/util/navigation/navUtils';
import { TraceName } from '~/util/trace';
import { FeedError, FeedLoading } from './FeedStates';
import { type FeedScreenDefinition, getFeedScreen, getFeedScreenTab } from './feedScreens';
import { PredictEventCard } from './PredictEventCard';
import { useFeed } from './queries';
import { PredictFeedScreenTestIds as ids } from './testIds';
import { type NextFeedScreenParams, useNextNavigation } from './useNextNavigation';
import { usePredictNextMeasurement } from './usePredictNextMeasurement';

/** The feeds of one league. */
export function PredictNextFeedScreen() {
  const tw = useTailwind();
  const { goBack } = useNextNavigation();
  const { feedScreenId, tabId } = useParams<NextFeedScreenParams>();
  // An unknown id gives no screen, which leads to the same message as a paused venue.
  const screen = getFeedScreen(feedScreenId);
  // Only the key is passed, with no query function, so the status has to come from the cache or
  // from defaults set for that key. Only an explicit "paused" blocks the feeds; while the status
  // is unknown the tabs are shown.
  const { data: venue } = useQuery<NextVenueStatus>({
    queryKey: marketDataQueries.getVenueStatus(KALSHI_VENUE_ID).queryKey,
  });
  // The screen neither scrolls nor adds a gutter, because the list inside scrolls by itself and
  // the content sets its own padding.
  return (
    <Screen
      isScrollable={false}
      hasGutter={false}
      testID={ids.VIEW}
      header={<HeaderStandard onBack={goBack} backButtonProps={{ testID: ids.BACK }} />}
    >
      {screen && venue?.status !== 'paused' ? (
        <Tabs screen={screen} initialTabId={tabId} />
      ) : (
        <Text
          variant={TextVariant.BodyMd}
          color={TextColor.TextAlternative}
          style={tw('px-6 py-12 text-center')}
          testID={ids.UNAVAILABLE}
        >
          {strings('predict.next.unavailable')}
        </Text>
      )}
    </Screen>
  );
}

function Tabs({ screen, initialTabId }: { screen: FeedScreenDefinition; initialTabId?: string }) {
  const tw = useTailwind();
  // The parameter only seeds the state; from then on presses on the tabs decide.
  const [tabId, setTabId] = useState(initialTabId);
  // Must return an entry of screen.tabs itself, not a copy: indexOf below compares by identity and
  // would give -1 for a copy. It must also cope with an undefined id, since the parameter is
  // optional.
  const tab = getFeedScreenTab(screen, tabId);
  return (
    <>
      <Text variant={TextVariant.PageHeading} accessibilityRole="header" style={tw('px-6 pb-3')}>
        {`${screen.title}: ${screen.selectionLabel}`}
      </Text>
      <TabsBar
        tabs={screen.tabs.map(({ id, label }) => ({ key: id, label, testID: ids.tab(id) }))}
        activeIndex={screen.tabs.indexOf(tab)}
        onTabPress={(index) => setTabId(screen.tabs[index]?.id)}
        testID={ids.TABS}
      />
      <Events key={tab.feedId} feedId={tab.feedId} />
    </>
  );
}

/**
 * Kept outside the component so that all rows share one style object.
 */
const PADDED = { paddingHorizontal: 24 };

function Events({ feedId }: { feedId: string }) {
  const tw = useTailwind();
  const { openEvent } = useNextNavigation();
  const { data, isLoading, isError, refetch, hasNextPage, fetchNextPage, isFetchingNextPage } = useFeed(
    KALSHI_VENUE_ID,
    feedId,
  );
  usePredictNextMeasurement({ traceName: TraceName.PredictNextFeedView, conditions: [data !== undefined] });
  // An event can move to the next page while the list is read, and must be shown only once.
  const events = useMemo(
    () => [...new Map(data?.pages.flatMap((page) => page.events).map((event) => [event.id, event] as const)).values()],
    [data],
  );
  // Stable as long as openEvent is, which lets the memoized cards skip rendering when the list
  // renders again.
  const renderItem = useCallback(
    ({ item }: { item: NextVenueEvent }) => (
      <View style={PADDED}>
        <PredictEventCard event={item} onPress={openEvent} />
      </View>
    ),
    [openEvent],
  );
  if (isLoading) {
    return (
      <View style={tw('p-6')}>
        <FeedLoading />
      </View>
    );
  }
  // With no events, a failure offers a retry and a success says there is nothing. Once there are
  // events, they stay and a failure moves to the list's footer.
  if (events.length === 0) {
    return isError ? (
      <FeedError onRetry={refetch} />
    ) : (
      <Text
        variant={TextVariant.BodyMd}
        color={TextColor.TextAlternative}
        style={tw('px-6 py-12 text-center')}
        testID={ids.EMPTY}
      >
        {strings('predict.next.nothing')}
      </Text>
    );
  }
  // The item type keeps recycling within one layout, so a game card is not reused for a standard
  // one. In the footer, retry fetches the next page if there is one; otherwise it fetches the feed
  // again.
  return (
    <RecycledList
      data={events}
      renderItem={renderItem}
      keyExtractor={({ id }) => id}
      getItemType={({ sports }) => (sports?.game ? 'game' : 'standard')}
      onEndReached={() => {
        // The list can report its end repeatedly, so a page already on its way is not requested
        // twice. After a failure, scrolling does not ask again; the retry button in the footer
        // does.
        if (hasNextPage && !isFetchingNextPage && !isError) void fetchNextPage();
      }}
      onEndReachedThreshold={0.7}
      ListFooterComponent={
        isFetchingNextPage ? (
          <View style={tw('items-center py-4')} testID={ids.NEXT_PAGE_LOADING}>
            <Spinner />
          </View>
        ) : isError ? (
          <FeedError onRetry={hasNextPage ? fetchNextPage : refetch} />
        ) : null
      }
      showsVerticalScrollIndicator={false}
      contentContainerStyle={tw('pb-8 pt-3')}
      testID={ids.LIST}
    />
  );
}
