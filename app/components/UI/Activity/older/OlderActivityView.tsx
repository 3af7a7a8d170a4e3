import type { ActivityItem } from '@nembra/activity-formatting';
import { Box, Screen, Text, TextVariant } from '@nembra/design-system';
import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { TabsBar } from '~/component-library/components/Tabs/TabsBar';
import { strings, type TextKey } from '~/locales/i18n';
import { selectSelectedAccountGroupId } from '~/selectors/accountTreeController';
import { useParams } from '~/util/navigation/navUtils';
import { ActivityHeader } from '../ActivityHeader';
import { type ActivityViewParams, readType } from '../activityViewParams';
import { ActivityTypeFilter, matchesTypeFilter, PerpsActivityFilter } from '../filters/typeFilter';
import { ActivityList } from '../list/ActivityList';
import { FullHistoryLink } from '../list/FullHistoryLink';
import { ActivityScreenSelectorsIDs, UnifiedTransactionsViewSelectorsIDs } from '../testIds';

const { All, BuySell, Perps, Predictions } = ActivityTypeFilter;

const passes = (item: ActivityItem, type: ActivityTypeFilter) =>
  matchesTypeFilter(item, { type, perps: PerpsActivityFilter.All });

// Constant, because the list starts again whenever it gets another `matches` function.
const TABS: { key: ActivityTypeFilter; label: TextKey; matches(item: ActivityItem): boolean }[] = [
  {
    key: All,
    label: 'activity.tabs.transactions',
    matches: (item) => passes(item, All) && ![BuySell, Perps, Predictions].some((type) => passes(item, type)),
  },
  { key: BuySell, label: 'activity.tabs.orders', matches: (item) => passes(item, BuySell) },
  // Leaves out orders and funding, which would hide the trades.
  { key: Perps, label: 'activity.filters.perps', matches: (item) => passes(item, Perps) && passes(item, All) },
  { key: Predictions, label: 'activity.filters.predictions', matches: (item) => passes(item, Predictions) },
];

const findTab = (params: ActivityViewParams) =>
  Math.max(
    0,
    TABS.findIndex(({ key }) => key === readType(params)),
  );

/** The selected account's activity in the older layout, with tabs. */
export function OlderActivityView() {
  const params = useParams<ActivityViewParams>();
  const groupId = useSelector(selectSelectedAccountGroupId);
  const [index, setIndex] = useState(findTab(params));
  const tab = TABS[index]!;

  // The screen stays mounted, so a later visit passes its tab in new parameters.
  useEffect(() => {
    if (params.initialTypeFilter || params.redirectToOrders) setIndex(findTab(params));
  }, [params]);

  return (
    <Screen
      testID={ActivityScreenSelectorsIDs.SAFE_AREA_VIEW}
      header={<ActivityHeader />}
      isScrollable={false}
      hasGutter={false}
    >
      <Text variant={TextVariant.HeadingLg} accessibilityRole="header" twClassName="px-6 pb-2">
        {strings('activity.title')}
      </Text>
      <TabsBar
        tabs={TABS.map(({ key, label }) => ({ key, label: strings(label) }))}
        activeIndex={index}
        onTabPress={setIndex}
      />
      <Box twClassName="flex-1" testID={UnifiedTransactionsViewSelectorsIDs.CONTAINER}>
        <ActivityList
          key={`${groupId}|${tab.key}`}
          matches={tab.matches}
          footer={index === 0 ? <FullHistoryLink chainId="eip155:1" /> : undefined}
        />
      </Box>
    </Screen>
  );
}
