import {
  Icon,
  IconColor,
  ImageOrSvg,
  ListItem,
  SectionHeader,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { PredictEventValues } from '@nembra/predict-controller';
import type { PitchPosition } from '@nembra/rewards-controller';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { usePredictNavigation } from '~/components/UI/Predict';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { RewardsErrorBanner } from '../../parts/banners';
import { formatSignedUsd, formatUsd } from '../../utils/formatUtils';
import { navigateToRewardsRoute } from '../../utils/navigateToRewardsRoute';
import { toneOf } from '../details/toneOf';
import { useCampaignResource } from '../useCampaignResource';
import { type DateHeader, groupPositionsByDate } from './groupByDate';
import { PredictThePitchPortfolioSkeleton } from './PortfolioSkeletons';
import { PREDICT_THE_PITCH_PORTFOLIO_TEST_IDS as ids } from './testIds';

const SHORT = 3;

/** Shows the newest of the member's open predictions. */
export function PredictThePitchPortfolioSection({ campaignId }: { campaignId: string }) {
  const navigation = useNavigation();
  const { data } = useCampaignResource('predictThePitchPositions', campaignId);
  const viewAll = () => navigateToRewardsRoute(navigation, RouteNames.REWARDS_CAMPAIGN_PORTFOLIO_VIEW, { campaignId });
  const hasMore = (data?.openPositions.length ?? 0) > SHORT || (data?.resolvedPositions.length ?? 0) > 0;
  return (
    <View>
      <SectionHeader
        title={strings('rewards.predict_the_pitch_campaign.positions')}
        endAccessory={hasMore ? <TextButton onPress={viewAll}>{strings('rewards.view_all')}</TextButton> : null}
      />
      <PredictThePitchPortfolio campaignId={campaignId} limit={SHORT} />
    </View>
  );
}

/** Shows the member's open predictions. Each one opens its market. */
export function PredictThePitchPortfolio({ campaignId, limit }: { campaignId: string; limit?: number }) {
  const { data, isLoading, hasError, refetch } = useCampaignResource('predictThePitchPositions', campaignId);
  const positions = data?.openPositions ?? [];
  if (isLoading) return <PredictThePitchPortfolioSkeleton rowCount={limit ?? 5} />;
  return (
    <View testID={ids.CONTAINER}>
      {hasError ? (
        <RewardsErrorBanner
          title={strings('rewards.predict_the_pitch_campaign.positions_error')}
          description={strings('rewards.error.no_answer')}
          confirmButtonLabel={strings('rewards.try_again')}
          onConfirm={() => void refetch()}
          testID={ids.ERROR}
        />
      ) : null}
      {positions.length === 0 && !hasError ? (
        <Text color={TextColor.TextAlternative} testID={ids.EMPTY}>
          {strings('rewards.predict_the_pitch_campaign.no_positions')}
        </Text>
      ) : null}
      <PositionList positions={positions.slice(0, limit)} />
    </View>
  );
}

export const PositionList = ({ positions }: { positions: readonly PitchPosition[] }) =>
  groupPositionsByDate(positions).map((item, place) =>
    item.kind === 'date-header' ? (
      // One day can have two headers.
      // biome-ignore lint/suspicious/noArrayIndexKey: the entries have a fixed order
      <DateHeaderRow key={`${item.dateKey}-${place}`} header={item} />
    ) : (
      <PredictThePitchOpenPositionRow
        key={`${item.position.outcomeAssetId}-${item.index}`}
        position={item.position}
        index={item.index}
      />
    ),
  );

export const DateHeaderRow = ({ header }: { header: DateHeader }) => {
  const tw = useTailwind();
  return (
    <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} style={tw('pt-3')}>
      {header.label}
    </Text>
  );
};

export function PredictThePitchOpenPositionRow({ position, index }: { position: PitchPosition; index: number }) {
  const mask = useMask();
  const { navigateToMarketDetails } = usePredictNavigation();
  const { eventId, conditionName, outcome, iconUrl, valueUsd, pnlUsd } = position;
  const open = (marketId: string) =>
    navigateToMarketDetails(
      {
        marketId,
        entryPoint: PredictEventValues.ENTRY_POINT.REWARDS,
        title: conditionName,
        ...(iconUrl && { image: iconUrl }),
      },
      { throughRoot: true },
    );
  return (
    <ListItem
      avatar={<PositionPicture iconUrl={iconUrl} />}
      title={conditionName}
      description={outcome}
      value={mask(formatUsd(valueUsd))}
      subvalue={mask(formatSignedUsd(pnlUsd))}
      subvalueProps={{ color: toneOf(pnlUsd) }}
      isInteractive
      isDisabled={!eventId}
      onPress={eventId ? () => open(eventId) : undefined}
      testID={`${ids.ROW}-${index}`}
    />
  );
}

function PositionPicture({ iconUrl }: { iconUrl: string | undefined }) {
  const tw = useTailwind();
  const [failed, setFailed] = useState<string>();
  return (
    <View aria-hidden style={tw('h-10 w-10 items-center justify-center overflow-hidden rounded-full bg-muted')}>
      {iconUrl && iconUrl !== failed ? (
        <ImageOrSvg src={{ uri: iconUrl }} width={40} height={40} onError={() => setFailed(iconUrl)} />
      ) : (
        <Icon name="Chart" color={IconColor.IconAlternative} />
      )}
    </View>
  );
}
