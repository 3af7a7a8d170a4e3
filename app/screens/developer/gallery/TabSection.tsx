/*
 * Shows tab bars alone and tabs with their contents. The bars are controlled: a press reports an
 * index, the section stores it, and the next render passes it back as activeIndex. TabsList gets
 * no index from here, just its TabView children.
 */
import { Box, layout, SelectButton, Text } from '@nembra/design-system';
import { useState } from 'react';
import { TabsBar } from '~/component-library/components/Tabs/TabsBar';
import { TabsList, TabView } from '~/component-library/components/Tabs/TabsList';
import { Sample } from './Sample';

/**
 * Each label doubles as the key, so no two may be the same.
 */
const MANY = ['Everything', 'Payments', 'Collectibles', 'Positions', 'Loans'].map((label) => ({ key: label, label }));
const HELD = [
  { key: 'positions', label: 'Positions', count: 2 },
  { key: 'orders', label: 'Orders', count: 1 },
];
/**
 * Widens the bars and the tab contents by one gutter on each side.
 */
const TO_THE_EDGES = { marginHorizontal: -layout.gutter };

export function TabSection() {
  // Counts from 0, so the bar opens on 'Payments', the second tab.
  const [activeIndex, setActiveIndex] = useState(1);
  // Belongs to the first of the two HELD bars, which opens on 'Positions'.
  const [heldIndex, setHeldIndex] = useState(0);
  // The index -1 matches no tab, so the second HELD bar has nothing marked. It still shares
  // setHeldIndex, and pressing a tab there moves the mark in the bar above. The disabled tab
  // stands between two enabled ones and has no contents.
  return (
    <>
      <Sample name="A bar that scrolls">
        <TabsBar tabs={MANY} activeIndex={activeIndex} onTabPress={setActiveIndex} style={TO_THE_EDGES} />
      </Sample>
      <Sample name="With counts and an order, and with nothing marked">
        <TabsBar
          tabs={HELD}
          activeIndex={heldIndex}
          onTabPress={setHeldIndex}
          endAccessory={<SelectButton variant="bare">By value</SelectButton>}
          style={TO_THE_EDGES}
        />
        <TabsBar tabs={HELD} activeIndex={-1} onTabPress={setHeldIndex} style={TO_THE_EDGES} />
      </Sample>
      <Sample name="With contents, one switched off">
        <Box style={[TO_THE_EDGES, { height: 200 }]}>
          <TabsList tabsListContentTwClassName="px-6 pt-4">
            <TabView key="tokens" tabLabel="Tokens">
              <Text>Swipe to the left for the next tab.</Text>
            </TabView>
            <TabView key="loans" tabLabel="Loans" isDisabled />
            <TabView key="activity" tabLabel="Activity">
              <Text>Swipe to the right to go back.</Text>
            </TabView>
          </TabsList>
        </Box>
      </Sample>
    </>
  );
}
