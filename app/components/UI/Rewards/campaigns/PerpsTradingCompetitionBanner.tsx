/*
 * Shows a tile for a running perps competition, or nothing at all. The subscription id from the
 * store starts the loading of the campaigns, the first match is picked from the result, and a
 * press opens the details of that campaign.
 */
import { SectionDivider } from '@nembra/design-system';
import { CampaignType } from '@nembra/rewards-controller';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { selectKnownSubscriptionId } from '~/selectors/rewards';
import { openRewards } from '../utils/navigateToRewardsRoute';
import { CampaignTile } from './CampaignTile';
import { CAMPAIGN_KINDS, getCampaignStatus } from './campaignKinds';
import { loadCampaigns } from './useCampaigns';

const { PERPS_TRADING } = CampaignType;

/** Tells members on the home of perps that a trading competition is running. */
export function PerpsTradingCompetitionBanner() {
  const subscriptionId = useSelector(selectKnownSubscriptionId);
  // Without a subscription id nothing is requested. The undefined result falls back to an empty
  // list, as does the time before an answer, so the banner stays hidden.
  const { value: campaigns = [] } = useAsyncResult(
    async () => (subscriptionId ? loadCampaigns(subscriptionId) : undefined),
    [subscriptionId],
  );
  const running = campaigns.find((one) => one.type === PERPS_TRADING && getCampaignStatus(one) === 'active');
  if (!running) return null;
  return (
    <View testID="perps-trading-competition-banner">
      <SectionDivider />
      <CampaignTile
        campaign={running}
        onPress={() => openRewards(CAMPAIGN_KINDS[PERPS_TRADING].details, { campaignId: running.id })}
      />
    </View>
  );
}
