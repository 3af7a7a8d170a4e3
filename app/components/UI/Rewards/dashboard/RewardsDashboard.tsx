/*
 * Lays out the rewards home: a header, the season status and a column of independent sections. The
 * season status is loaded here and passed down, whereas the sections fetch for themselves when
 * mounted. Pulling to refresh first reloads the season and then remounts the column through its
 * key. The error boundaries divide the column, so a rendering failure in one group leaves the
 * others standing.
 */
import { ButtonIcon, HeaderRoot, Screen, Text, TextVariant, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { RefreshControl, View } from 'react-native';
import { useSelector } from 'react-redux';
import { selectIsVip } from '~/components/UI/RewardsBadge';
import { useRefresh } from '~/hooks/useRefresh';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import type { RootState } from '~/store/types';
import { SectionErrorBoundary } from '~/util/errorBoundary';
import { ActivitySection } from '../activity/ActivitySection';
import { BenefitsSection } from '../benefits/BenefitsSection';
import { CampaignsSection } from '../campaigns/CampaignsSection';
import { FirstPredictionRow } from '../firstPrediction/FirstPredictionSheet';
import { useSeasonStatus } from '../hooks/useSeasonStatus';
import { useTrackRewardsPageView } from '../hooks/useTrackRewardsPageView';
import { PreviousSeasonSection } from '../previousSeason/PreviousSeasonSection';
import { ReferralSection } from '../referrals/ReferralSection';
import { REWARDS_VIEW_SELECTORS as ids } from '../testIds';
import { useVipAccessGesture } from '../vip/useVipAccessGesture';
import { AccountBanners } from './AccountBanners';
import { SeasonStatus } from './SeasonStatus';
import { BoostsSection, UnlockedRewardsSection, WaysToEarnSection } from './sections';
import { VipRow } from './VipRow';

/** The member's home of the rewards: points, claims and campaigns. */
export function RewardsDashboard() {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const season = useSeasonStatus();
  // Read from the store, not from the hook's result. While it is empty, the unlocked rewards,
  // boosts, ways to earn and activity are left out, and the remaining sections are still shown.
  const seasonId = useSelector(({ rewards }: RootState) => rewards.seasonId);
  const isVip = useSelector(selectIsVip);
  // The title doubles as the target of this gesture, which is blocked for members who are VIP
  // already.
  const pressTitle = useVipAccessGesture({ isBlocked: isVip });
  useTrackRewardsPageView({ page_type: 'dashboard' });

  // The sections load their data when they are mounted, so a refresh mounts them again.
  const [round, setRound] = useState(0);
  // Taken out of the object so that the callback below depends on the function alone, and not on a
  // `season` object that may differ between renders.
  const { refetch } = season;
  const { isRefreshing, refresh } = useRefresh(
    useCallback(async () => {
      // Awaited before the remount, so the sections start their own loading only after the season
      // has been fetched again. If this rejects, the round stays the same and the sections are not
      // remounted.
      await refetch();
      // Going from round 0 to 1 changes the key of the column, and React then discards its whole
      // subtree, including any local state in the sections. `SeasonStatus` stands outside that
      // column and keeps its state.
      setRound((before) => before + 1);
    }, [refetch]),
  );

  return (
    <Screen
      testID={ids.DASHBOARD}
      header={
        <HeaderRoot
          title={
            <Text
              variant={TextVariant.SectionHeading}
              onPress={pressTitle}
              accessibilityRole="header"
              testID={ids.TITLE}
            >
              {strings('rewards.title')}
            </Text>
          }
          endAccessory={
            <ButtonIcon
              iconName="Setting"
              accessibilityLabel={strings('rewards.settings.title')}
              onPress={() => navigate(RouteNames.REWARDS_SETTINGS_VIEW)}
              testID={ids.SETTINGS_BUTTON}
            />
          }
        />
      }
      refreshControl={<RefreshControl refreshing={isRefreshing} onRefresh={refresh} />}
    >
      <SeasonStatus {...season} />
      <View key={round} style={tw('gap-6 pt-6')}>
        <SectionErrorBoundary label="Rewards">
          <AccountBanners />
          <VipRow />
        </SectionErrorBoundary>
        <SectionErrorBoundary label="Rewards">
          <FirstPredictionRow />
          <CampaignsSection />
        </SectionErrorBoundary>
        {seasonId ? (
          <>
            <SectionErrorBoundary label="Rewards">
              <UnlockedRewardsSection seasonId={seasonId} />
            </SectionErrorBoundary>
            <SectionErrorBoundary label="Rewards">
              <BoostsSection seasonId={seasonId} />
            </SectionErrorBoundary>
            <SectionErrorBoundary label="Rewards">
              <WaysToEarnSection />
            </SectionErrorBoundary>
          </>
        ) : null}
        <SectionErrorBoundary label="Rewards">
          <BenefitsSection />
        </SectionErrorBoundary>
        {seasonId ? (
          <SectionErrorBoundary label="Rewards">
            <ActivitySection seasonId={seasonId} />
          </SectionErrorBoundary>
        ) : null}
        <SectionErrorBoundary label="Rewards">
          <ReferralSection />
        </SectionErrorBoundary>
        <SectionErrorBoundary label="Rewards">
          <PreviousSeasonSection />
        </SectionErrorBoundary>
      </View>
    </Screen>
  );
}
