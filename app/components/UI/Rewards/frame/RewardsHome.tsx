/*
 * Decides what the rewards tab renders: a notice when basic functionality is off, otherwise the
 * update notice, a loader, the joining stack or the member stack. The outer component settles only
 * the first case. The inner one starts the version check, the membership request and the load
 * trace, whose requests put their answers into the store. Selectors read that state back, so a new
 * answer leads to a new choice of screen. The exported component also carries the screens of both
 * stacks, whichever of them is mounted.
 */
import { Spinner, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { SwitchedOffScreen } from '~/components/UI/NoticeScreen';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { selectIsRewardsVersionBlocked, selectRewardsSubscriptionId } from '~/selectors/rewards';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { createStack } from '~/util/navigation/createStack';
import { slideFromRightNativeOptions } from '~/util/navigation/nativeStackOptions';
import { RewardsActivityView } from '../activity/RewardsActivityView';
import { RewardsBenefitsView } from '../benefits/RewardsBenefitsView';
import { CampaignNotificationsNudge } from '../campaigns/CampaignNotificationsNudge';
import { CampaignOutcomeToasts } from '../campaigns/outcome/useCampaignOutcomeToast';
import { CAMPAIGN_SCREENS } from '../campaigns/routes';
import { RewardsDashboard } from '../dashboard/RewardsDashboard';
import { useCandidateSubscriptionId } from '../hooks/useCandidateSubscriptionId';
import { useRewardsVersionGuard } from '../hooks/useRewardsVersionGuard';
import { OnboardingNavigator } from '../onboarding/OnboardingNavigator';
import { PreviousSeasonView } from '../previousSeason/PreviousSeasonView';
import { RewardsReferralView } from '../referrals/RewardsReferralView';
import { RewardsSettingsView } from '../settings/RewardsSettingsView';
import { RewardsVipRefereeView } from '../vip/RewardsVipRefereeView';
import { RewardsVipTransactionsView } from '../vip/RewardsVipTransactionsView';
import { RewardsVipView } from '../vip/RewardsVipView';
import { getRewardsTabContentState } from './getRewardsTabContentState';
import { RewardsUpdateRequired } from './RewardsUpdateRequired';
import { useRewardsTabPerformance } from './useRewardsTabPerformance';

const OnboardingStack = createStack({
  [RouteNames.REWARDS_ONBOARDING_FLOW]: { getComponent: () => OnboardingNavigator },
});

/** One entry for each of a member's pages. */
const MemberStack = createStack({
  [RouteNames.REWARDS_DASHBOARD]: { getComponent: () => RewardsDashboard, options: slideFromRightNativeOptions },
  ...CAMPAIGN_SCREENS,
  [RouteNames.REWARDS_ACTIVITY_VIEW]: { getComponent: () => RewardsActivityView },
  [RouteNames.REWARDS_BENEFITS_VIEW]: { getComponent: () => RewardsBenefitsView },
  [RouteNames.REWARDS_PREVIOUS_SEASON_VIEW]: { getComponent: () => PreviousSeasonView },
  [RouteNames.REWARDS_REFERRAL_VIEW]: { getComponent: () => RewardsReferralView },
  [RouteNames.REWARDS_SETTINGS_VIEW]: { getComponent: () => RewardsSettingsView },
  [RouteNames.REWARDS_VIP_VIEW]: { getComponent: () => RewardsVipView },
  [RouteNames.REWARDS_VIP_REFEREE_VIEW]: { getComponent: () => RewardsVipRefereeView },
  [RouteNames.REWARDS_VIP_TRANSACTIONS_VIEW]: { getComponent: () => RewardsVipTransactionsView },
});

/** The rewards: a member's pages, or the screen for joining. */
export const RewardsHome = Object.assign(
  function RewardsHome() {
    // While this setting is off, `RewardsContent` is not mounted, so no load trace starts and
    // neither of its requests is sent. The two hooks that send them also test the setting
    // themselves.
    const mayAsk = useSelector(selectBasicFunctionalityEnabled);
    return mayAsk ? (
      <RewardsContent />
    ) : (
      <SwitchedOffScreen
        title={strings('rewards.switched_off.title')}
        description={strings('rewards.switched_off.description')}
        switchOnLabel={strings('rewards.switched_off.switch_on')}
        testID="rewards-switched-off"
      />
    );
  },
  { screens: { ...OnboardingStack.screens, ...MemberStack.screens } },
);

function RewardsContent() {
  const subscriptionId = useSelector(selectRewardsSubscriptionId);
  const isVersionBlocked = useSelector(selectIsRewardsVersionBlocked);
  const candidateSubscriptionId = useSelector(({ rewards }: RootState) => rewards.candidateSubscriptionId);
  // These hooks must stay above the early returns, because React needs the same hooks in the same
  // order on each render. It also keeps the checks running while the loader or the update notice
  // is shown, so that a later answer can replace them.
  useRewardsVersionGuard();
  // Turns true only after the hook has replaced an unknown candidate with 'pending'. Before that,
  // a candidate of null already counts as ready for onboarding, so `contentReady` alone would not
  // hold the loader.
  const { hasBegun } = useCandidateSubscriptionId();
  useRewardsTabPerformance({ isVersionBlocked });

  // Without a subscription, a candidate of 'pending' or 'retry' gives `contentReady` false, while
  // 'error' gives true with the onboarding variant. A blocked version takes precedence over all of
  // these, even for a member.
  const { contentReady, variant } = getRewardsTabContentState({
    isVersionBlocked,
    subscriptionId,
    candidateSubscriptionId,
  });
  if (variant === 'update_required') return <RewardsUpdateRequired />;
  // Otherwise members would briefly see the screen for joining.
  if (!contentReady || (variant === 'onboarding' && !hasBegun)) return <RewardsLoader />;
  // A failed lookup ends here too: its candidate is 'error', so the user gets the joining screen
  // and not an endless loader.
  if (variant === 'onboarding') return <OnboardingStack />;
  // The toasts and the nudge are siblings of the stack, so they stay mounted while the member
  // moves between pages.
  return (
    <>
      <MemberStack />
      <CampaignOutcomeToasts />
      <CampaignNotificationsNudge />
    </>
  );
}

function RewardsLoader() {
  const tw = useTailwind();
  return (
    <View style={tw('flex-1 items-center justify-center bg-default')} testID="rewards-loader">
      <Spinner />
    </View>
  );
}
