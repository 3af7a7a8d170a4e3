import { Screen, SectionHeader, useTailwind } from '@nembra/design-system';
import { CampaignType } from '@nembra/rewards-controller';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { useParams } from '~/util/navigation/navUtils';
import { useTrackRewardsPageView } from '../../hooks/useTrackRewardsPageView';
import { useCampaignResource } from '../useCampaignResource';
import { useCampaigns } from '../useCampaigns';
import { OndoCampaignPortfolioView } from './OndoCampaignPortfolioView';
import { PositionList, PredictThePitchPortfolio } from './PredictThePitchPortfolio';

/** Shows everything that the member holds or has placed in a campaign. */
export function CampaignPortfolioView() {
  const { campaignId } = useParams<{ campaignId: string }>();
  const { campaigns } = useCampaigns();
  const campaign = campaigns.find(({ id }) => id === campaignId);
  return campaign?.type === CampaignType.ONDO_HOLDING ? (
    <OndoCampaignPortfolioView campaign={campaign} />
  ) : (
    <PredictThePitchPortfolioView campaignId={campaignId} />
  );
}

function PredictThePitchPortfolioView({ campaignId }: { campaignId: string }) {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const resolved = useCampaignResource('predictThePitchPositions', campaignId).data?.resolvedPositions ?? [];
  useTrackRewardsPageView({ page_type: 'predict_the_pitch_portfolio', campaign_id: campaignId });
  return (
    <Screen title={strings('rewards.predict_the_pitch_campaign.positions')} onBack={goBack}>
      <View style={tw('gap-6')}>
        <PredictThePitchPortfolio campaignId={campaignId} />
        {resolved.length > 0 ? (
          <View>
            <SectionHeader title={strings('rewards.predict_the_pitch_campaign.resolved')} />
            <PositionList positions={resolved} />
          </View>
        ) : null}
      </View>
    </Screen>
  );
}
