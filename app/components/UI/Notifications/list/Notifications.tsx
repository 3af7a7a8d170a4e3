import { IconColor, IconSize, Spinner, useTailwind } from '@nembra/design-system';
import type { ProcessedNotification } from '@nembra/notification-services-controller';
import { type ReactElement, useCallback } from 'react';
import { RefreshControl, View } from 'react-native';
import { type ListRenderItemInfo, RecycledList } from '~/component-library/components/List/RecycledList';
import { useListNotifications } from '~/hooks/notifications/useListNotifications';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { NotificationMenuViewSelectorsIDs, NotificationsViewSelectorsIDs } from '../testIds';
import { Empty } from './Empty';
import { keyExtractor, NotificationListRow } from './NotificationListRow';

type ListProps = {
  navigation: Pick<NavigationReference, 'navigate'>;
  allNotifications: ProcessedNotification[];
  /** Scrolls with the list, above it. */
  header?: ReactElement;
};

export function useNotificationListProps({ navigation }: Pick<ListProps, 'navigation'>) {
  const { listNotifications, isLoading } = useListNotifications();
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
    // A row is used again only for one that is built like it.
    getItemType: ({ type }: ProcessedNotification) => type,
    ListEmptyComponent: <Empty testID={NotificationsViewSelectorsIDs.NO_NOTIFICATIONS_CONTAINER} />,
    refreshControl: <RefreshControl refreshing={isLoading} onRefresh={() => void listNotifications()} />,
    onEndReachedThreshold: 0.5,
    testID: NotificationMenuViewSelectorsIDs.ITEM_LIST_SCROLLVIEW,
  });
}

export function SingleNotificationList({ navigation, allNotifications, header }: ListProps) {
  const getListProps = useNotificationListProps({ navigation });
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
