import { IconColor, IconSize, Spinner, useTailwind } from '@nembra/design-system';
import type { ProcessedNotification } from '@nembra/notification-services-controller';
import { type ReactElement, useCallback } from 'react';
import { RefreshControl, View } from 'react-native';
import { useSelector } from 'react-redux';
import { type ListRenderItemInfo, RecycledList } from '~/component-library/components/List/RecycledList';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectIsFetchingNembraNotifications } from '~/selectors/notificationServices';
import { NotificationMenuViewSelectorsIDs, NotificationsViewSelectorsIDs } from '../testIds';
import { Empty } from './Empty';
import { keyExtractor, NotificationListRow } from './NotificationListRow';

type ListProps = {
  navigation: Pick<NavigationReference, 'navigate'>;
  allNotifications: ProcessedNotification[];
  /** Reloads the list. The parent reports a failure. */
  onRefresh: () => void;
  /** Shown above the list, and scrolls with it. */
  header?: ReactElement;
};

export function useNotificationListProps({ navigation, onRefresh }: Pick<ListProps, 'navigation' | 'onRefresh'>) {
  const isLoading = useSelector(selectIsFetchingNembraNotifications);
  const renderItem = useCallback(
    ({ item }: ListRenderItemInfo<ProcessedNotification>) => (
      <NotificationListRow notification={item} navigation={navigation} />
    ),
    [navigation],
  );
  return (data: ProcessedNotification[]) => ({
    data,
    keyExtractor,
    renderItem,
    // A recycled row is reused only for a notification of the same type, which has the same layout.
    getItemType: ({ type }: ProcessedNotification) => type,
    ListEmptyComponent: <Empty testID={NotificationsViewSelectorsIDs.NO_NOTIFICATIONS_CONTAINER} />,
    refreshControl: <RefreshControl refreshing={isLoading} onRefresh={onRefresh} />,
    onEndReachedThreshold: 0.5,
    testID: NotificationMenuViewSelectorsIDs.ITEM_LIST_SCROLLVIEW,
  });
}

export function SingleNotificationList({ navigation, allNotifications, onRefresh, header }: ListProps) {
  const getListProps = useNotificationListProps({ navigation, onRefresh });
  return (
    <RecycledList
      {...getListProps(allNotifications)}
      ListHeaderComponent={header}
      showsVerticalScrollIndicator={false}
    />
  );
}

export function Notifications({ loading, ...list }: ListProps & { loading: boolean }) {
  const tw = useTailwind();
  if (!loading) return <SingleNotificationList {...list} />;
  return (
    <View style={tw('flex-1')}>
      {list.header}
      <View style={tw('items-center pt-24')} testID={NotificationsViewSelectorsIDs.LOADING}>
        <Spinner color={IconColor.PrimaryDefault} spinnerIconProps={{ size: IconSize.Xl }} />
      </View>
    </View>
  );
}
