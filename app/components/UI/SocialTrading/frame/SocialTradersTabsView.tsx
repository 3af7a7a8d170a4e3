import { BannerAlert, ButtonIcon, HeaderStandardAnimated, Screen, useTailwind } from '@nembra/design-system';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSelector } from 'react-redux';
import { TabsBar } from '~/component-library/components/Tabs/TabsBar';
import { TabSwipe } from '~/component-library/components/Tabs/TabsList';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { selectFollowingProfileIds } from '~/selectors/socialLeaderboard';
import { ImpactMoment, playImpact } from '~/util/haptics';
import { useParams } from '~/util/navigation/navUtils';
import { FeedView } from '../feed/FeedView';
import { hydrateSocialFollowing } from '../follow/hydrateSocialFollowing';
import { useHearsOfTrades } from '../follow/useHearsOfTrades';
import { TopTradersView } from '../leaderboard/TopTradersView';
import { SocialTradersTabsViewSelectorsIDs as ids } from '../testIds';
import { useTitleMotion } from './useTitleMotion';
import { useTraderNavigation } from './useTraderNavigation';

const LEADERBOARD = 0;
const FEED = 1;

/** The traders' screen, with tabs for the leaderboard and the feed. */
export function SocialTradersTabsView() {
  const tw = useTailwind();
  const { goBack, openSignals } = useTraderNavigation();
  const { tab } = useParams<NonNullable<RouteParams[typeof RouteNames.SOCIAL_LEADERBOARD.VIEW]>>();
  const [active, setActive] = useState(tab === 'feed' ? FEED : LEADERBOARD);
  // A tab is mounted when it is first opened, and then keeps its scroll position.
  const [wasFeedSeen, setFeedSeen] = useState(active === FEED);
  const [chromeHeight, setChromeHeight] = useState(0);
  const motion = useTitleMotion(active === FEED);
  useEffect(() => void hydrateSocialFollowing(), []);

  const choose = (index: number) => {
    if (index !== active) playImpact(ImpactMoment.TabChange);
    setActive(index);
    if (index === FEED) setFeedSeen(true);
  };
  const tabs = [
    { key: 'leaderboard', label: strings('social_leaderboard.leaderboard') },
    { key: 'feed', label: strings('social_leaderboard.feed') },
  ];
  const pageStyle = (index: number) => ({ flex: 1, display: active === index ? 'flex' : 'none' }) as const;

  return (
    <Screen
      isScrollable={false}
      hasGutter={false}
      testID={ids.CONTAINER}
      header={
        <HeaderStandardAnimated
          testID={ids.HEADER}
          scrollY={motion.activeOffset}
          titleBottom={motion.titleBottom}
          title={strings('social_leaderboard.title')}
          titleProps={{ testID: ids.HEADER_TITLE }}
          onBack={goBack}
          backButtonProps={{ testID: ids.BACK_BUTTON }}
          endAccessory={
            <ButtonIcon
              iconName="Notification"
              accessibilityLabel={strings('social_leaderboard.open_signals')}
              onPress={openSignals}
              testID={ids.NOTIFICATION_BUTTON}
            />
          }
        />
      }
    >
      <View style={tw('flex-1 overflow-hidden')} testID={ids.PAGER}>
        <TabSwipe onStep={(step) => choose(step > 0 ? FEED : LEADERBOARD)}>
          {chromeHeight > 0 ? (
            <View style={pageStyle(LEADERBOARD)} testID={ids.LEADERBOARD_PAGE}>
              <TopTradersView onScroll={motion.onLeaderboardScroll} topInset={chromeHeight} />
            </View>
          ) : null}
          {chromeHeight > 0 && wasFeedSeen ? (
            <View style={pageStyle(FEED)} testID={ids.FEED_PAGE}>
              <FeedView
                onScroll={motion.onFeedScroll}
                topInset={chromeHeight}
                onFindTraders={() => choose(LEADERBOARD)}
              />
            </View>
          ) : null}
        </TabSwipe>
        <Animated.View
          style={[tw('absolute left-0 right-0 top-0 bg-default'), motion.movedStyle]}
          onLayout={({ nativeEvent }) => setChromeHeight(Math.ceil(nativeEvent.layout.height))}
        >
          <View
            style={tw('px-6')}
            testID={ids.TITLE}
            onLayout={({ nativeEvent }) => motion.setTitleHeight(nativeEvent.layout.height)}
          >
            <PageTitle title={strings('social_leaderboard.title')} />
            <SignalsBanner onPress={openSignals} />
          </View>
          <TabsBar tabs={tabs} activeIndex={active} onTabPress={choose} testID={ids.TABS} />
        </Animated.View>
      </View>
    </Screen>
  );
}

/** Shown to users who follow a trader but have no signals turned on. */
function SignalsBanner({ onPress }: { onPress: () => void }) {
  const tw = useTailwind();
  const hearsOfTrades = useHearsOfTrades();
  const followsSomebody = useSelector(selectFollowingProfileIds).length > 0;
  if (!followsSomebody || hearsOfTrades !== false) return null;
  return (
    <View style={tw('pb-4')}>
      <BannerAlert
        severity="info"
        description={strings('social_leaderboard.banner')}
        actionButtonLabel={strings('social_leaderboard.banner_action')}
        actionButtonOnPress={onPress}
        testID={ids.NOTIFICATIONS_BANNER}
      />
    </View>
  );
}
