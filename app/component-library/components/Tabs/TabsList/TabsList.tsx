import { useTailwind } from '@nembra/design-system';
import { Children, isValidElement, type ReactNode, type Ref, useImperativeHandle, useState } from 'react';
import { View } from 'react-native';
import { type TabItem, TabsBar } from '../TabsBar';
import { TabSwipe } from './TabSwipe';
import { useLoadedTabs } from './useLoadedTabs';

export type TabsListRef = { goToTabIndex(index: number): void; getCurrentIndex(): number };

export type TabsListProps = {
  ref?: Ref<TabsListRef>;
  /** One `TabView` with a `key` for each tab. */
  children: ReactNode;
  initialActiveIndex?: number;
  onChangeTab?: (change: { i: number }) => void;
  tabsListContentTwClassName?: string;
  testID?: string;
};

type TabViewProps = { tabLabel: string; isDisabled?: boolean; children?: ReactNode };

/** One tab of a `TabsList`: its label and its content. */
export function TabView({ children }: TabViewProps) {
  return children;
}

/** Tabs with their content, selected by a press or a swipe. Hidden tabs keep their state. */
export function TabsList({
  ref,
  children,
  initialActiveIndex = 0,
  onChangeTab,
  tabsListContentTwClassName,
  testID,
}: TabsListProps) {
  const tw = useTailwind();
  const tabs = toTabs(children);
  const [chosenKey, setChosenKey] = useState<string>();
  const chosenIndex = tabs.findIndex(({ key, isDisabled }) => key === chosenKey && !isDisabled);
  const activeIndex = chosenIndex >= 0 ? chosenIndex : getDefaultIndex(tabs, initialActiveIndex);
  const loaded = useLoadedTabs(tabs[activeIndex]?.key);

  const goToTabIndex = (index: number) => {
    const tab = tabs[index];
    if (!tab || tab.isDisabled || index === activeIndex) return;
    setChosenKey(tab.key);
    onChangeTab?.({ i: index });
  };
  useImperativeHandle(ref, () => ({ goToTabIndex, getCurrentIndex: () => activeIndex }));

  const goToNeighbour = (step: number) => {
    let index = activeIndex + step;
    while (tabs[index]?.isDisabled) index += step;
    goToTabIndex(index);
  };

  return (
    <View style={tw('flex-1')} testID={testID}>
      <TabsBar tabs={tabs} activeIndex={activeIndex} onTabPress={goToTabIndex} testID={testID && `${testID}-bar`} />
      <TabSwipe onStep={goToNeighbour} twClassName={tabsListContentTwClassName} testID={testID && `${testID}-content`}>
        {tabs.map(({ key, content }, index) => (
          <View key={key} role="tabpanel" style={index === activeIndex ? tw('flex-1') : { display: 'none' }}>
            {loaded.includes(key) ? content : null}
          </View>
        ))}
      </TabSwipe>
    </View>
  );
}

function toTabs(children: ReactNode): (TabItem & { content: ReactNode })[] {
  return Children.toArray(children)
    .filter((child) => isValidElement<TabViewProps>(child))
    .map((child) => ({
      key: String(child.key),
      label: child.props.tabLabel,
      isDisabled: child.props.isDisabled,
      content: child,
    }));
}

function getDefaultIndex(tabs: TabItem[], initialIndex: number): number {
  const index = tabs.findIndex(({ isDisabled }, at) => at >= initialIndex && !isDisabled);
  return index >= 0 ? index : tabs.findIndex(({ isDisabled }) => !isDisabled);
}
