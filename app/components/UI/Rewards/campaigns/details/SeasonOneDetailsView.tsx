/*
 * Builds the details page of season one from the campaign alone: its description, its time and its
 * mechanics text. It passes canBeJoined as false to CampaignDetails and gives no Action, and the
 * body is the same whether or not the user took part.
 */
import { Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { describeCampaignTime } from '../describeCampaignTime';
import { MechanicsText } from '../MechanicsText';
import { type CampaignContentProps, CampaignDetails } from './CampaignDetails';

/** Describes the first season, which can no longer be joined. */
export const SeasonOneDetailsView = () => (
  <CampaignDetails pageType="season_one_campaign_details" Content={Content} canBeJoined={false} />
);

function Content({ campaign }: CampaignContentProps) {
  const tw = useTailwind();
  return (
    <>
      <View style={tw('gap-2')}>
        <Text variant={TextVariant.HeadingLg}>{campaign.description}</Text>
        <Text color={TextColor.TextAlternative}>{describeCampaignTime(campaign)}</Text>
      </View>
      <MechanicsText campaign={campaign} />
    </>
  );
}
