import { Screen, Spinner, TextButton, useTailwind } from '@nembra/design-system';
import type { Campaign } from '@nembra/rewards-controller';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import { useTrackRewardsPageView } from '../../hooks/useTrackRewardsPageView';
import { RewardsErrorBanner, RewardsInfoBanner } from '../../parts/banners';
import { formatSignedUsd, formatUsd } from '../../utils/formatUtils';
import { toneOf } from '../details/toneOf';
import { isCampaignIneligible, isExemptFromDeadline } from '../ondo/holdingRules';
import { OndoPositions } from '../ondo/OndoPositions';
import { StatCell, StatRow } from '../StatCell';
import { useCampaignResource } from '../useCampaignResource';
import { groupActivityByDate } from './groupByDate';
import { OndoActivityRow } from './OndoActivityRow';
import { DateHeaderRow } from './PredictThePitchPortfolio';
import { useOndoActivity } from './useOndoActivity';

/** Shows the member's holdings in the holding campaign, and all their movements. */
export function OndoCampaignPortfolioView({ campaign }: { campaign: Campaign }) {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const activity = useOndoActivity(campaign.id);
  useTrackRewardsPageView({ page_type: 'ondo_campaign_portfolio', campaign_id: campaign.id });
  return (
    <Screen
      title={strings('rewards.ondo_campaign.portfolio')}
      onBack={goBack}
      isScrollable={false}
      hasGutter={false}
      testID="rewards-ondo-portfolio"
    >
      <RecycledList
        data={groupActivityByDate(activity.entries)}
        keyExtractor={(item, index) =>
          item.kind === 'date-header' ? `header-${item.dateKey}-${index}` : `activity-${item.index}`
        }
        getItemType={({ kind }) => kind}
        renderItem={({ item }) =>
          item.kind === 'date-header' ? (
            <DateHeaderRow header={item} />
          ) : (
            <OndoActivityRow entry={item.entry} timeOnly testID={`portfolio-activity-row-${item.index}`} />
          )
        }
        contentContainerStyle={tw('px-6 pb-8')}
        onEndReached={activity.hasError ? undefined : activity.loadMore}
        onEndReachedThreshold={0.5}
        ListHeaderComponent={<Summary campaign={campaign} />}
        ListEmptyComponent={
          activity.isLoading ? null : activity.hasError ? (
            <RewardsErrorBanner
              title={strings('rewards.ondo_campaign_activity.error_title')}
              description={strings('rewards.ondo_campaign_activity.error_description')}
              confirmButtonLabel={strings('rewards.ondo_campaign_activity.retry_button')}
              onConfirm={() => void activity.refetch()}
            />
          ) : (
            <RewardsInfoBanner
              title={strings('rewards.ondo_campaign_activity.empty_title')}
              description={strings('rewards.ondo_campaign_activity.empty_description')}
            />
          )
        }
        ListFooterComponent={
          !activity.hasMore || activity.entries.length === 0 ? null : activity.hasError ? (
            <TextButton onPress={activity.loadMore}>{strings('rewards.try_again')}</TextButton>
          ) : (
            <Spinner />
          )
        }
      />
    </Screen>
  );
}

function Summary({ campaign }: { campaign: Campaign }) {
  const tw = useTailwind();
  const mask = useMask();
  const summary = useCampaignResource('ondoCampaignPortfolio', campaign.id).data?.summary;
  const { data: position } = useCampaignResource('ondoCampaignLeaderboardPositions', campaign.id);
  return (
    <View style={tw('gap-5 pb-3')}>
      {summary ? (
        <StatRow>
          <StatCell label={strings('rewards.ondo_campaign.value')} value={mask(formatUsd(summary.valueUsd))} />
          <StatCell label={strings('rewards.ondo_campaign.put_in')} value={mask(formatUsd(summary.netDepositUsd))} />
          <StatCell
            label={strings('rewards.campaign.profit')}
            value={mask(formatSignedUsd(summary.pnlUsd))}
            valueColor={toneOf(summary.pnlUsd)}
          />
        </StatRow>
      ) : null}
      <OndoPositions
        campaign={campaign}
        isIneligible={isCampaignIneligible(campaign, isExemptFromDeadline(position))}
      />
    </View>
  );
}
