import { Box, layout, Text } from '@nembra/design-system';
import { useState } from 'react';
import { TabsBar } from '~/component-library/components/Tabs/TabsBar';
import { TabsList, TabView } from '~/component-library/components/Tabs/TabsList';
import { Sample } from './Sample';

const MANY = ['Everything', 'Payments', 'Collectibles', 'Positions', 'Loans'].map((label) => ({ key: label, label }));
const TO_THE_EDGES = { marginHorizontal: -layout.gutter };

export function TabSection() {
  const [activeIndex, setActiveIndex] = useState(1);
  return (
    <>
      <Sample name="A bar that scrolls">
        <TabsBar tabs={MANY} activeIndex={activeIndex} onTabPress={setActiveIndex} style={TO_THE_EDGES} />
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
