import { Screen, Skeleton, Spinner, Text, TextColor, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { RefreshControl, View } from 'react-native';
import { useSelector } from 'react-redux';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { useRefresh } from '~/hooks/useRefresh';
import { strings } from '~/locales/i18n';
import type { RootState } from '~/store/types';
import { SectionFailure } from '../dashboard/sections';
import { useTrackRewardsPageView } from '../hooks/useTrackRewardsPageView';
import { PointsEventRow } from './PointsEventRow';
import { usePointsEvents } from './usePointsEvents';

/** Shows all events that have earned points in the current season. */
export function RewardsActivityView() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const seasonId = useSelector(({ rewards }: RootState) => rewards.seasonId) ?? '';
  const activityTypes = useSelector(({ rewards }: RootState) => rewards.seasonActivityTypes);
  const { items, hasMore, isLoading, hasError, loadMore, refetch } = usePointsEvents(seasonId);
  const { isRefreshing, refresh } = useRefresh(refetch);
  useTrackRewardsPageView({ page_type: 'activity' });

  return (
    <Screen title={strings('rewards.activity.title')} onBack={goBack} isScrollable={false} hasGutter={false}>
      <RecycledList
        data={items}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <PointsEventRow event={item} activityTypes={activityTypes} />}
        contentContainerStyle={tw('px-6 pb-8')}
        onEndReached={hasError ? undefined : loadMore}
        onEndReachedThreshold={0.5}
        refreshControl={<RefreshControl refreshing={isRefreshing} onRefresh={refresh} />}
        ListEmptyComponent={
          hasError ? null : isLoading ? (
            <ListSkeleton />
          ) : (
            <Text color={TextColor.TextAlternative}>{strings('rewards.activity.empty')}</Text>
          )
        }
        ListFooterComponent={
          hasError ? (
            <SectionFailure onRetry={items.length > 0 && hasMore ? loadMore : refetch} />
          ) : hasMore ? (
            <View style={tw('py-4')}>
              <Spinner />
            </View>
          ) : null
        }
        testID="rewards-activity-list"
      />
    </Screen>
  );
}

export function ListSkeleton() {
  const tw = useTailwind();
  return (
    <View style={tw('gap-8 py-4')}>
      {['a', 'b', 'c', 'd', 'e'].map((key) => (
        <Skeleton key={key} height={40} />
      ))}
    </View>
  );
}
