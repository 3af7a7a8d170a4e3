import {
  Button,
  ButtonSize,
  ButtonVariant,
  HeaderStandardAnimated,
  Screen,
  TabEmptyState,
  Text,
  TextColor,
  TextVariant,
  ToastSeverity,
  toast,
  useHeaderStandardAnimated,
  useOneLine,
  useTailwind,
} from '@nembra/design-system';
import { nameOfTrader, type Position } from '@nembra/social-controllers';
import { useCallback, useMemo, useState } from 'react';
import { RefreshControl, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { TabsBar } from '~/component-library/components/Tabs/TabsBar';
import { useRefresh } from '~/hooks/useRefresh';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';
import { renewAnswers } from '../frame/renewAnswers';
import { useTraderNavigation } from '../frame/useTraderNavigation';
import { FailureNote } from '../parts/FailureNote';
import { StaleNote } from '../parts/StaleNote';
import { TraderProfileViewSelectorsIDs as ids } from '../testIds';
import { PositionRow, PositionRowSkeleton } from './PositionRow';
import { ProfileActions, ProfileHeader, ProfileHeaderSkeleton, StatsRow, StatsRowSkeleton } from './ProfileHeader';
import {
  getNextSort,
  getTraderHeadlineStatsDisplay,
  type PositionSort,
  type PositionTab,
  sortPositions,
} from './profileRules';
import { useTraderPositions, useTraderProfile } from './useTrader';

const AnimatedList = Animated.createAnimatedComponent(RecycledList<Position>);
const TABS = ['open', 'closed'] as const;
const PLACES = [1, 2, 3, 4];
const ROW = { paddingHorizontal: 24 };
const NO_POSITIONS: Position[] = [];

/** A trader's profile: name, recent results and positions. */
export function TraderProfileView() {
  const tw = useTailwind();
  const { traderId } = useParams<RouteParams[typeof RouteNames.SOCIAL_LEADERBOARD.PROFILE]>();
  const { goBack, openPosition } = useTraderNavigation();
  const { scrollY, titleBottom, onScroll, onTitleLayout } = useHeaderStandardAnimated();
  const [tab, setTab] = useState<PositionTab>('open');
  const [sort, setSort] = useState<PositionSort>('value');
  const { data: profile, isError, refetch } = useTraderProfile(traderId);
  const held = useTraderPositions(traderId, tab);
  const positions = useMemo(
    () => (held.positions ? sortPositions(held.positions, sort, tab) : NO_POSITIONS),
    [held.positions, sort, tab],
  );
  const readAgain = useCallback(async () => {
    await renewAnswers();
    await Promise.all([refetch(), held.refetch()]);
  }, [refetch, held.refetch]);
  const { isRefreshing, refresh } = useRefresh(readAgain);
  const renderItem = useCallback(
    ({ item }: { item: Position }) => (
      <View style={ROW}>
        <PositionRow position={item} tab={tab} onPress={(id) => openPosition(id, 'profile_position')} />
      </View>
    ),
    [tab, openPosition],
  );
  const stats = profile && getTraderHeadlineStatsDisplay(profile);

  return (
    <Screen
      isScrollable={false}
      hasGutter={false}
      testID={ids.CONTAINER}
      header={
        <HeaderStandardAnimated
          testID={ids.HEADER}
          scrollY={scrollY}
          titleBottom={titleBottom}
          onBack={goBack}
          backButtonProps={{ testID: ids.BACK_BUTTON }}
          title={profile ? nameOfTrader(profile) : ''}
          titleProps={{ testID: ids.HEADER_COMPACT_IDENTITY }}
          subtitle={stats && <CompactStats {...stats} />}
        />
      }
    >
      {isError && !profile ? (
        <FailureNote onRetry={() => void readAgain()} testID={ids.ERROR_BANNER} />
      ) : (
        <AnimatedList
          data={positions}
          renderItem={renderItem}
          keyExtractor={({ positionId }) => positionId}
          onScroll={onScroll}
          scrollEventThrottle={16}
          maintainVisibleContentPosition={{ disabled: true }}
          showsVerticalScrollIndicator={false}
          refreshControl={<RefreshControl refreshing={isRefreshing} onRefresh={refresh} testID={ids.REFRESH_CONTROL} />}
          contentContainerStyle={tw('pb-12')}
          ListHeaderComponent={
            <View style={tw('gap-6 pb-2')}>
              <View style={tw('gap-6 px-6')} onLayout={onTitleLayout} testID={ids.TITLE_SECTION_WRAPPER}>
                {profile ? <ProfileHeader profile={profile} /> : <ProfileHeaderSkeleton />}
                {profile ? <StatsRow profile={profile} /> : <StatsRowSkeleton />}
                {profile ? <ProfileActions profileId={profile.profileId} onFailure={tellFailure} /> : null}
                {profile && (isError || held.isError) ? (
                  <StaleNote onRetry={() => void readAgain()} testID={ids.ERROR_BANNER} />
                ) : null}
              </View>
              <TabsBar
                tabs={TABS.map((key) => ({
                  key,
                  label: strings(`social_leaderboard.profile.${key}`),
                  testID: key === 'open' ? ids.TAB_OPEN : ids.TAB_CLOSED,
                }))}
                activeIndex={TABS.indexOf(tab)}
                onTabPress={(index) => setTab(TABS[index] ?? 'open')}
                endAccessory={
                  <Button
                    size={ButtonSize.Sm}
                    variant={ButtonVariant.Tertiary}
                    endIconName="Filter"
                    onPress={() => setSort(getNextSort(sort, tab))}
                    testID={ids.SORT_BUTTON}
                  >
                    {strings(`social_leaderboard.profile.sort.${sort}`)}
                  </Button>
                }
              />
            </View>
          }
          ListEmptyComponent={
            held.isLoading ? (
              <View style={ROW}>
                {PLACES.map((place) => (
                  <PositionRowSkeleton key={place} />
                ))}
              </View>
            ) : held.positions ? (
              <TabEmptyState
                twClassName="self-center py-12"
                description={strings(`social_leaderboard.profile.no_${tab}`)}
              />
            ) : null
          }
        />
      )}
    </Screen>
  );
}

function CompactStats({ pnl, winRate }: { pnl: string; winRate: string }) {
  const numberOfLines = useOneLine();
  const look = { variant: TextVariant.BodySm, color: TextColor.TextAlternative } as const;
  return (
    <Text {...look} numberOfLines={numberOfLines} twClassName="-mt-0.5" testID={ids.COMPACT_STATS}>
      <Text {...look} testID={ids.HEADER_COMPACT_PNL}>
        {pnl}
      </Text>
      {' · '}
      <Text {...look} testID={ids.HEADER_COMPACT_WIN_RATE}>
        {strings('social_leaderboard.won', { share: winRate })}
      </Text>
    </Text>
  );
}

const tellFailure = () => toast({ title: strings('social_leaderboard.follow_failed'), severity: ToastSeverity.Danger });

/** Earlier data stay visible. */
