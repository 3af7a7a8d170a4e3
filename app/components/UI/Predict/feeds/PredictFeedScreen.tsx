/*
 * Shows one feed, chosen by the route's parameters, and opens the search overlay above it. The
 * feed comes from the registry or, for sports, from the remote flag, and the active tab id is
 * resolved against that feed's tabs on each render. The resolved tab feeds the tab bar, the view
 * report and PredictFeedView, so the three agree even when the requested id is unknown. The filter
 * and entry point of the link are handed down to the feed view.
 */
import { ButtonIcon, HeaderStandard, Screen, Text, TextVariant, useTailwind } from '@nembra/design-system';
import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useRef, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TabsBar } from '~/component-library/components/Tabs/TabsBar';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import type { RootState } from '~/store/types';
import { useParams } from '~/util/navigation/navUtils';
import type { PredictFeedParams } from '../frame/usePredictNavigation';
import { PredictFeedSelectorsIDs as ids } from '../testIds';
import { MarketSearchOverlay } from './MarketSearchOverlay';
import { resolvePredictFilterLabel } from './marketFilters';
import { PredictFeedView } from './PredictFeedView';
import { PREDICT_FEED_REGISTRY, selectPredictFeed } from './registry';

/** A feed with its tabs, filters and markets. */
export function PredictFeedScreen() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { feedId, tabId, filterId, entryPoint } = useParams<PredictFeedParams>();
  // A link may name a feed that no longer exists.
  const feed = useSelector((state: RootState) => selectPredictFeed(state, feedId)) ?? PREDICT_FEED_REGISTRY.trending;
  // Takes the link's tab as its start value only. From then on, presses on the tab bar change it.
  const [activeTabId, setActiveTabId] = useState(tabId);
  const [isSearching, setSearching] = useState(false);
  // Keeps its identity across renders, so the overlay's back button callback, which depends on it,
  // isn't made anew each time.
  const closeSearch = useCallback(() => setSearching(false), []);
  // A missing or unknown id gives -1, which becomes 0, so the first tab is shown. The access below
  // relies on each feed having at least one tab.
  const tabIndex = Math.max(
    0,
    feed.tabs.findIndex(({ id }) => id === activeTabId),
  );
  const tab = feed.tabs[tabIndex]!;
  useFeedReport({ feedId: feed.id, tabId: tab.id, entryPoint });
  const title = resolvePredictFilterLabel(feed);
  const { showBackButton, showSearchButton } = feed.header;

  return (
    <View style={tw('flex-1')}>
      <Screen
        isScrollable={false}
        hasGutter={false}
        testID={ids.CONTAINER}
        header={
          <HeaderStandard
            onBack={showBackButton ? goBack : undefined}
            backButtonProps={{ testID: ids.BACK_BUTTON }}
            endAccessory={
              showSearchButton ? (
                <ButtonIcon
                  iconName="Search"
                  accessibilityLabel={strings('predict.search.placeholder')}
                  onPress={() => setSearching(true)}
                  testID={ids.SEARCH_BUTTON}
                />
              ) : null
            }
          />
        }
      >
        <Text variant={TextVariant.PageHeading} accessibilityRole="header" style={tw('px-6 pb-3')}>
          {title}
        </Text>
        {feed.tabs.length > 1 ? (
          <TabsBar
            tabs={feed.tabs.map((one) => ({ key: one.id, label: resolvePredictFilterLabel(one) }))}
            activeIndex={tabIndex}
            onTabPress={(index) => setActiveTabId(feed.tabs[index]?.id)}
            testID={ids.TABS}
          />
        ) : null}
        <PredictFeedView
          // A link can lead from one feed to another that has a tab with the same id.
          key={`${feed.id}/${tab.id}`}
          feedId={feed.id}
          tab={tab}
          initialFilterId={filterId}
          entryPoint={entryPoint}
          titleKey={tab.titleKey}
        />
      </Screen>
      {isSearching ? <MarketSearchOverlay onClose={closeSearch} /> : null}
    </View>
  );
}

/** Reports that a feed is shown, and marks later views of the same feed as returns. */
export function useFeedReport(view: { feedId: string; tabId?: string; entryPoint?: string }): void {
  // Holds the last reported feed and tab. It is a ref because a change must not cause another
  // render.
  const seen = useRef<string>(undefined);
  const { feedId, tabId, entryPoint } = view;
  // The effect runs when the screen gains focus and, while it is focused, when one of the three
  // values changes. Without useCallback it would run, and report, after every render.
  useFocusEffect(
    useCallback(() => {
      // The first view of politics/all is sent without a mode; returning to the screen sends
      // 'focus'. Going from tab a to b and back to a counts as a new view each time, since only
      // the last pair is remembered.
      const trackingMode = seen.current === `${feedId}/${tabId}` ? { trackingMode: 'focus' } : {};
      seen.current = `${feedId}/${tabId}`;
      EngineHolder.context.PredictController.trackFeedViewed({ feedId, tabId, entryPoint, ...trackingMode });
    }, [feedId, tabId, entryPoint]),
  );
}
