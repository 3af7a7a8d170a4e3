import { type ReactNode, type RefObject, useState } from 'react';
import { TabsList, type TabsListRef } from '~/component-library/components/Tabs/TabsList';
import { trackExploreInteracted } from '~/components/UI/Trending';
import { ExploreActiveTabProvider } from './activeTab';
import { DEFAULT_TAB, tabNames } from './tabNames';

export type ExploreTabsRefs = {
  tabsListRef: RefObject<TabsListRef | null>;
  /** The tab that was last switched to. */
  previousTabRef: RefObject<string>;
  /** Where the user came from, until a tab change has reported it. */
  pendingExploreEntrySourceRef: RefObject<string | undefined>;
};

/** The tabs of Explore, with the selected one. */
export function ExploreTabs({
  tabsListRef,
  previousTabRef,
  pendingExploreEntrySourceRef,
  children,
}: ExploreTabsRefs & { children: ReactNode }) {
  const [activeTab, setActiveTab] = useState<string>(DEFAULT_TAB);
  const noteChange = ({ i }: { i: number }) => {
    const name = tabNames[i];
    if (!name) return;
    const source = pendingExploreEntrySourceRef.current;
    pendingExploreEntrySourceRef.current = undefined;
    trackExploreInteracted({
      interaction_type: 'tab_switched',
      tab_name: name,
      previous_tab: previousTabRef.current,
      ...(source && { source }),
    });
    previousTabRef.current = name;
    setActiveTab(name);
  };
  return (
    <ExploreActiveTabProvider activeTab={activeTab}>
      <TabsList ref={tabsListRef} testID="explore-tabs" onChangeTab={noteChange}>
        {children}
      </TabsList>
    </ExploreActiveTabProvider>
  );
}
