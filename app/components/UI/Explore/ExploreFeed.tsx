import { ButtonIcon, Icon, Screen, Text, TextColor, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { type RefObject, useRef } from 'react';
import { View } from 'react-native';
import { useStore } from 'react-redux';
import { type TabsListRef, TabView } from '~/component-library/components/Tabs/TabsList';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { buildSettings } from '~/platform/build-settings';
import type { RootState } from '~/store/types';
import { openInBrowser } from '~/util/navigation/openInBrowser';
import { TAB_CONTENTS } from './tabs/contents';
import { ExploreTabs } from './tabs/ExploreTabs';
import { DEFAULT_TAB, TAB_KEYS, tabNames } from './tabs/tabNames';
import { useExploreTabNavigationEffect } from './tabs/useExploreTabNavigationEffect';
import { TrendingViewSelectorsIDs as ids } from './testIds';

/** The Explore screen: tokens, stocks, markets and sites to discover. */
export function ExploreFeed() {
  const tw = useTailwind();
  const refs = {
    tabsListRef: useRef<TabsListRef>(null),
    previousTabRef: useRef<string>(DEFAULT_TAB),
    pendingExploreEntrySourceRef: useRef<string>(undefined),
  };
  useExploreTabNavigationEffect({ ...refs, tabNames });
  return (
    <Screen
      header={<ExploreHeader shownTabRef={refs.previousTabRef} />}
      isScrollable={false}
      hasGutter={false}
      testID={ids.EXPLORE_SAFE_AREA}
    >
      <Text variant={TextVariant.HeadingLg} accessibilityRole="header" style={tw('px-6 pb-1')}>
        {strings('trending.title')}
      </Text>
      <ExploreTabs {...refs}>
        {TAB_KEYS.map((key) => {
          const Content = TAB_CONTENTS[key];
          return (
            <TabView key={key} tabLabel={strings(`trending.tabs.${key}`)}>
              <Content />
            </TabView>
          );
        })}
      </ExploreTabs>
    </Screen>
  );
}

/** A field that opens the search, and a button for the open browser tabs. */
function ExploreHeader({ shownTabRef }: { shownTabRef: RefObject<string> }) {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const store = useStore<RootState>();
  const openBrowser = () => {
    const hasTabs = store.getState().browser.tabs.length > 0;
    openInBrowser(hasTabs ? undefined : buildSettings.homepageUrl, {
      ...(hasTabs && { showTabsView: true }),
      fromTrending: true,
    });
  };
  return (
    <View style={tw('flex-row items-center gap-4 px-6')} testID={ids.EXPLORE_HEADER_ROOT}>
      <Touchable
        onPress={() => navigate(RouteNames.EXPLORE_SEARCH, { tabName: shownTabRef.current })}
        accessibilityLabel={strings('trending.search_placeholder')}
        accessibilityRole="search"
        style={tw('min-h-11 flex-1 flex-row items-center gap-3 rounded-xl bg-muted px-3')}
        pressedStyle={tw('bg-background-muted-pressed')}
        testID={ids.EXPLORE_VIEW_SEARCH_BUTTON}
      >
        <Icon name="Search" color="icon-alternative" />
        <Text color={TextColor.TextAlternative} numberOfLines={1} style={{ flexShrink: 1 }}>
          {strings('trending.search_placeholder')}
        </Text>
      </Touchable>
      <ButtonIcon
        iconName="Global"
        accessibilityLabel={strings('trending.open_browser')}
        onPress={openBrowser}
        twClassName="-mr-1"
        testID={ids.EXPLORE_BROWSER_BUTTON}
      />
    </View>
  );
}
