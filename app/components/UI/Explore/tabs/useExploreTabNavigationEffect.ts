import { useFocusEffect, useNavigation, useRoute } from '@react-navigation/native';
import { useCallback } from 'react';
import { trackExploreInteracted } from '~/components/UI/Trending';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { EXPLORE_TAB_INDEX } from '~/util/navigation/openExplore';
import type { ExploreTabsRefs } from './ExploreTabs';

type Params = RouteParams[typeof RouteNames.TRENDING_FEED];

const INDEXES: readonly unknown[] = Object.values(EXPLORE_TAB_INDEX);

/** Selects the tab given in the route's parameters, once, and reports where the user came from. */
export function useExploreTabNavigationEffect({
  tabsListRef,
  tabNames,
  pendingExploreEntrySourceRef,
  previousTabRef,
}: ExploreTabsRefs & { tabNames: readonly string[] }): void {
  const navigation = useNavigation();
  const { initialTab, source } = (useRoute().params as Params) ?? {};
  useFocusEffect(
    useCallback(() => {
      if (typeof initialTab !== 'number' || !INDEXES.includes(initialTab)) return;
      const name = tabNames[initialTab];
      if (source) pendingExploreEntrySourceRef.current = source;
      const before = tabsListRef.current?.getCurrentIndex();
      // If this call changes the tab, the change itself reports the source.
      tabsListRef.current?.goToTabIndex(initialTab);
      if (source && name && before === initialTab) {
        trackExploreInteracted({
          interaction_type: 'tab_switched',
          tab_name: name,
          previous_tab: previousTabRef.current,
          source,
        });
      }
      // Otherwise the user's next tab change would report this source.
      pendingExploreEntrySourceRef.current = undefined;
      navigation.setParams({ initialTab: null, source: undefined } as object);
    }, [initialTab, source, tabNames, tabsListRef, pendingExploreEntrySourceRef, previousTabRef, navigation]),
  );
}
