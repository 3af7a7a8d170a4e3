import {
  type ActivityItem,
  type GroupedActivityListItem,
  getGroupedActivityListItemKey,
} from '@nembra/activity-formatting';
import { BannerAlert, Box, Button, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { type ReactElement, useCallback, useMemo, useState } from 'react';
import { RefreshControl } from 'react-native';
import Animated, { type SharedValue, useAnimatedScrollHandler } from 'react-native-reanimated';
import { useSelector } from 'react-redux';
import { type ListRenderItemInfo, RecycledList } from '~/component-library/components/List/RecycledList';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectIsTransactionsRedesignEnabled } from '~/selectors/featureFlagController/activityRedesign';
import { openTable } from '~/util/tables';
import { TransactionDetailLocation, trackActivityDetailsOpened } from '../analytics';
import { getActivityDetailsRoute } from '../navigation';
import { openOlderDetails } from '../older/openOlderDetails';
import { useListLook } from '../older/useListLook';
import { ActivityListItemRow } from '../row/ActivityListItemRow';
import { useActivity } from '../source/useActivity';
import { ActivityListSelectorsIDs } from '../testIds';
import { ActivityEmptyState } from './ActivityEmptyState';
import { ActivityListDateHeader } from './ActivityListDateHeader';
import { ActivityListSkeleton } from './ActivityListSkeleton';

export type ActivityListProps = {
  /** Must be memoised. */
  matches?: (item: ActivityItem) => boolean;
  /** Scrolls with the list, above the items. */
  header?: ReactElement;
  /** Scrolls with the list, below the items. */
  footer?: ReactElement;
  emptyState?: ReactElement;
  /** Receives the scroll position. */
  scrollY?: SharedValue<number>;
  /** False while the user touches a chart in the header. */
  scrollEnabled?: boolean;
  /** Additional data to reload when the user pulls to refresh. */
  onRefresh?: () => Promise<unknown>;
  location?: TransactionDetailLocation;
  /** Set if `matches` accepts only items of one chain. Older items of others are then not loaded. */
  chainId?: string;
  /** Leaves out items from other services, and does not load them. It must not change while the list is mounted. */
  isOfTokens?: boolean;
};

const AnimatedList = Animated.createAnimatedComponent(RecycledList<GroupedActivityListItem>);

const rows = openTable('activity', 'rows', { default: () => ActivityListItemRow });

const findRow = ({ raw, type }: ActivityItem) => rows.find(raw?.type) ?? rows.find(type);

const KEEP_PLACE = { autoscrollToTopThreshold: 100 };

/** The selected account's activity, with pending items on top. The list scrolls by itself and fills its parent. */
export function ActivityList({
  matches,
  header,
  footer,
  emptyState = <ActivityEmptyState />,
  scrollY,
  scrollEnabled,
  onRefresh,
  location = TransactionDetailLocation.Home,
  chainId,
  isOfTokens,
}: ActivityListProps) {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const activity = useActivity(matches, { isOfTokens, chainId });
  const { items, gap, isLoading, isLoadingMore, canLookFurther } = activity;
  const { arrange, DateHeader, TimeLine } = useListLook();
  const entries = useMemo(() => arrange(items), [arrange, items]);
  const hasDetailsPages = useSelector(selectIsTransactionsRedesignEnabled);
  const [isRefreshing, setRefreshing] = useState(false);

  const refresh = async () => {
    setRefreshing(true);
    await Promise.allSettled([activity.refresh(), onRefresh?.()]);
    setRefreshing(false);
  };

  const onScroll = useAnimatedScrollHandler(({ contentOffset }) => {
    scrollY?.set(contentOffset.y);
  });

  const open = useCallback(
    (item: ActivityItem) => {
      const route = getActivityDetailsRoute(item);
      if (!route) return;
      trackActivityDetailsOpened(item, location);
      if (hasDetailsPages) navigate(RouteNames.ACTIVITY_DETAILS, route);
      else openOlderDetails(navigate, item, route);
    },
    [navigate, location, hasDetailsPages],
  );

  const renderItem = useCallback(
    ({ item: entry, index }: ListRenderItemInfo<GroupedActivityListItem>) => {
      if (entry.type === 'item') {
        const Row = findRow(entry.item) ?? rows.find('default')!;
        const row = <Row item={entry.item} index={index} onPress={open} />;
        if (!TimeLine) return row;
        return (
          <>
            <TimeLine item={entry.item} index={index} />
            {row}
          </>
        );
      }
      if (entry.type === 'date-header') return <DateHeader timestamp={entry.date} />;
      return <ActivityListDateHeader label={strings('transaction.pending')} />;
    },
    [open, DateHeader, TimeLine],
  );

  // The list may only be called empty after the service has returned its complete history.
  const isKnownEmpty = gap !== 'unreachable' && !isLoadingMore && !canLookFurther;
  const loading = <ActivityListSkeleton rows={5} testID={ActivityListSelectorsIDs.LOADING_INDICATOR} />;

  return (
    <AnimatedList
      testID={ActivityListSelectorsIDs.CONTAINER}
      data={entries}
      keyExtractor={getGroupedActivityListItemKey}
      getItemType={getEntryType}
      renderItem={renderItem}
      ListHeaderComponent={
        <>
          {header}
          {gap ? (
            <BannerAlert
              testID={ActivityListSelectorsIDs.NOTICE}
              twClassName="mx-6 mt-4"
              severity={gap === 'switched_off' ? 'info' : 'warning'}
              description={strings(`activity.gaps.${gap}`)}
              actionButtonLabel={gap === 'switched_off' ? undefined : strings('activity.try_again')}
              actionButtonOnPress={refresh}
              actionButtonProps={{ isLoading: isRefreshing }}
            />
          ) : null}
        </>
      }
      ListEmptyComponent={isLoading ? loading : isKnownEmpty ? emptyState : null}
      ListFooterComponent={
        <Box paddingBottom={6}>
          {isLoadingMore ? (
            <ActivityListSkeleton rows={1} testID={ActivityListSelectorsIDs.LOAD_MORE_INDICATOR} />
          ) : null}
          {canLookFurther ? (
            <Button variant="secondary" style={tw('mx-6 mt-4 self-stretch')} onPress={activity.lookFurther}>
              {strings('activity.look_further')}
            </Button>
          ) : null}
          {footer}
        </Box>
      }
      onEndReached={activity.showMore}
      onEndReachedThreshold={activity.isFull ? 1 : 0}
      maintainVisibleContentPosition={KEEP_PLACE}
      refreshControl={<RefreshControl refreshing={isRefreshing} onRefresh={refresh} />}
      onScroll={onScroll}
      scrollEventThrottle={16}
      scrollEnabled={scrollEnabled}
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
    />
  );
}

function getEntryType(entry: GroupedActivityListItem): string {
  if (entry.type !== 'item') return entry.type;
  const { raw, type, status } = entry.item;
  // Rows are recycled only for items with the same layout.
  return `${status === 'pending' ? 'pending-item' : 'item'}${rows.find(raw?.type) ? `-${raw?.type}` : rows.find(type) ? `-${type}` : ''}`;
}
