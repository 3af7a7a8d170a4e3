/*
 * Renders the list of all campaigns on one screen and keeps loading, failure and emptiness apart.
 * The outer component owns the campaign query and passes the same refetch to the pull gesture,
 * through useRefresh, and to the retry button of the error banner. The body falls back to
 * placeholders, a banner or a short text only while it has no campaigns. Otherwise it splits the
 * one list by status into three groups, current ones first.
 */
import { Screen, Skeleton, Text, TextColor, useTailwind } from '@nembra/design-system';
import type { Campaign } from '@nembra/rewards-controller';
import { useNavigation } from '@react-navigation/native';
import { RefreshControl, View } from 'react-native';
import { useRefresh } from '~/hooks/useRefresh';
import { strings } from '~/locales/i18n';
import { useTrackRewardsPageView } from '../hooks/useTrackRewardsPageView';
import { RewardsErrorBanner } from '../parts/banners';
import { REWARDS_VIEW_SELECTORS as ids } from '../testIds';
import { CampaignsGroup } from './CampaignTile';
import { type CampaignStatus, getCampaignStatus } from './campaignKinds';
import { useCampaigns } from './useCampaigns';

/** Shows all campaigns: current, coming and ended ones. */
export function CampaignsView() {
  const { goBack } = useNavigation();
  const { campaigns, isLoading, hasError, refetch } = useCampaigns();
  const { isRefreshing, refresh } = useRefresh(refetch);
  useTrackRewardsPageView({ page_type: 'campaigns' });
  return (
    <Screen
      title={strings('rewards.campaigns_view.title')}
      onBack={goBack}
      refreshControl={<RefreshControl refreshing={isRefreshing} onRefresh={refresh} />}
      testID={ids.CAMPAIGNS_VIEW}
    >
      <CampaignsBody campaigns={campaigns} isLoading={isLoading} hasError={hasError} fetchCampaigns={refetch} />
    </Screen>
  );
}

type CampaignsBodyProps = {
  campaigns: readonly Campaign[];
  isLoading: boolean;
  hasError: boolean;
  fetchCampaigns(): Promise<void>;
};

function CampaignsBody({ campaigns, isLoading, hasError, fetchCampaigns }: CampaignsBodyProps) {
  const tw = useTailwind();
  // Campaigns that are held win over both flags, so a refetch that is running or has failed does
  // not hide a list that is still there.
  if (campaigns.length === 0) {
    if (isLoading) {
      return (
        <View style={tw('gap-6')}>
          {['first', 'second'].map((key) => (
            <View key={key} style={tw('gap-3')}>
              <Skeleton height={24} width={120} />
              <Skeleton height={72} />
            </View>
          ))}
        </View>
      );
    }
    // Tested after loading, so the placeholders win over the banner if both flags are set.
    if (hasError) {
      return (
        <RewardsErrorBanner
          title={strings('rewards.campaigns_view.error_title')}
          description={strings('rewards.campaigns_view.error_description')}
          confirmButtonLabel={strings('rewards.campaigns_view.retry_button')}
          onConfirm={() => void fetchCampaigns()}
        />
      );
    }
    return (
      <Text color={TextColor.TextAlternative} style={tw('text-center')}>
        {strings('rewards.campaigns_view.empty_state')}
      </Text>
    );
  }

  // The status comes from the clock during rendering and is not stored. A campaign that has just
  // ended therefore moves from the first group to the last only when something renders this body
  // again.
  const pick = (status: CampaignStatus) => campaigns.filter((campaign) => getCampaignStatus(campaign) === status);
  return (
    <View style={tw('gap-6')}>
      <CampaignsGroup
        title={strings('rewards.campaigns_view.active_title')}
        campaigns={pick('active')}
        testID={ids.CAMPAIGNS_ACTIVE_SECTION}
      />
      <CampaignsGroup
        title={strings('rewards.campaigns_view.upcoming_title')}
        campaigns={pick('upcoming')}
        testID={ids.CAMPAIGNS_UPCOMING_SECTION}
      />
      <CampaignsGroup
        title={strings('rewards.campaigns_view.previous_title')}
        campaigns={pick('complete')}
        testID={ids.CAMPAIGNS_PREVIOUS_SECTION}
      />
    </View>
  );
}
