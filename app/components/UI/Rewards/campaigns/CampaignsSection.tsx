/*
 * Puts a short list of the active campaigns on the rewards dashboard, with a link to the page of
 * all campaigns. The participations are requested here, and the tiles read the membership from the
 * store.
 */
import { SectionHeader, TextButton } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useMemo } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { navigateToRewardsRoute } from '../utils/navigateToRewardsRoute';
import { CampaignTile } from './CampaignTile';
import { getCampaignStatus } from './campaignKinds';
import { useCampaigns, useParticipations } from './useCampaigns';

const SHORT = 3;

/** Shows the current campaigns on the dashboard. Hidden while the programme has none. */
export function CampaignsSection() {
  const navigation = useNavigation();
  const { campaigns } = useCampaigns();
  const active = useMemo(() => campaigns.filter((campaign) => getCampaignStatus(campaign) === 'active'), [campaigns]);
  // Receives all active campaigns, not just those shown, and must run before the early return
  // below, as hooks may not be skipped.
  useParticipations(active);
  // Tests the full list. If campaigns exist but none is active, the title and the link remain
  // without tiles.
  if (campaigns.length === 0) return null;
  return (
    <View testID="rewards-campaigns-section">
      <SectionHeader
        title={strings('rewards.campaigns_view.title')}
        endAccessory={
          <TextButton
            onPress={() => navigateToRewardsRoute(navigation, RouteNames.REWARDS_CAMPAIGNS_VIEW)}
            testID="rewards-campaigns-view-all"
          >
            {strings('rewards.view_all')}
          </TextButton>
        }
      />
      {active.slice(0, SHORT).map((campaign) => (
        <CampaignTile key={campaign.id} campaign={campaign} />
      ))}
    </View>
  );
}
