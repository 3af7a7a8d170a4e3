/*
 * Shows the description and the rules of one campaign, whose id comes from the route. The campaign
 * itself is looked up in the list from useCampaigns, so the page needs no request of its own for
 * it.
 */
import { Screen, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { useParams } from '~/util/navigation/navUtils';
import { useTrackRewardsPageView } from '../hooks/useTrackRewardsPageView';
import { MechanicsText } from './MechanicsText';
import { useCampaigns } from './useCampaigns';

/** Explains how a campaign works. */
export function CampaignMechanicsView() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { campaignId } = useParams<{ campaignId: string }>();
  const { campaigns } = useCampaigns();
  // This is undefined while the list lacks the id. The screen then still opens with its back
  // button and heading, but without a name, description or rules.
  const campaign = campaigns.find(({ id }) => id === campaignId);
  useTrackRewardsPageView({ page_type: 'campaign_mechanics', campaign_id: campaignId });
  return (
    <Screen title={campaign?.name} onBack={goBack} testID="rewards-campaign-mechanics">
      <View style={tw('gap-6')}>
        <View style={tw('gap-2')}>
          <Text variant={TextVariant.HeadingLg} accessibilityRole="header">
            {strings('rewards.campaign.mechanics')}
          </Text>
          <Text color={TextColor.TextAlternative}>{campaign?.description}</Text>
        </View>
        {campaign ? <MechanicsText campaign={campaign} /> : null}
      </View>
    </Screen>
  );
}
