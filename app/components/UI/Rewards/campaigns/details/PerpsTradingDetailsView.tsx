/*
 * Fills the common campaign page for the perps competition. Content shows the volume of all
 * traders and the leaderboard to everyone, and adds the member's own figures for participants.
 * These figures compare the traded volume with the volume needed to win, while the programme's own
 * verdict decides whether the member is called qualified. The total volume, the leaderboard and
 * the member's position are requested separately, so each can load or fail without the others.
 */
import {
  Figure,
  ProgressRuler,
  SectionDivider,
  Skeleton,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { View } from 'react-native';
import { perpsAction } from '~/components/UI/Perps';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import { buildSettings } from '~/platform/build-settings';
import { openHelpLink } from '~/util/openHelpLink';
import { RewardsErrorBanner } from '../../parts/banners';
import { REWARDS_VIEW_SELECTORS as ids } from '../../testIds';
import { formatCompactUsd, formatPoints, formatSignedUsd } from '../../utils/formatUtils';
import { describeCampaignTime } from '../describeCampaignTime';
import { formatWholeUsd } from '../formatWholeUsd';
import { LeaderboardSection } from '../leaderboard/LeaderboardSection';
import { PERPS_TRADING_MAX_WINNERS, usePerpsLeaderboard } from '../leaderboard/useLeaderboards';
import { StatCell, StatRow } from '../StatCell';
import { useCampaignResource } from '../useCampaignResource';
import { ActionButton } from './ActionButton';
import { type CampaignContentProps, CampaignDetails } from './CampaignDetails';
import { RankSuffix } from './RankSuffix';
import { toneOf } from './toneOf';

/** The volume that has to be traded to win, in dollars, unless the programme sets another one. */
export const PERPS_QUALIFICATION_NOTIONAL_USD = 25_000;
/**
 * Appended after a question mark, so the configured URL must not bring a query of its own.
 */
const ATTRIBUTION = 'utm_source=nembra&utm_medium=leaderboard&utm_campaign=partner-attribution';
/** Statistics of all traders of the exchange. */
export const HYPERTRACKER_ATTRIBUTION_URL = `${buildSettings.hypertrackerUrl}?${ATTRIBUTION}`;

/** The competition for the best perps traders. */
export const PerpsTradingDetailsView = () => (
  <CampaignDetails pageType="perps_trading_campaign_details" Content={Content} Action={Action} />
);

/**
 * The volume object is kept whole because its data, both flags and refetch are all used below.
 */
function Content({ campaign, isParticipant }: CampaignContentProps) {
  const tw = useTailwind();
  const volume = useCampaignResource('perpsTradingCampaignVolumes', campaign.id);
  const leaderboard = usePerpsLeaderboard(campaign.id);
  // Volume data wins over the loading flag, so a figure that is held stays visible during a
  // refetch. The error banner is independent of it and can appear below the figure. The caption
  // needs only the campaign, so it is there from the start.
  return (
    <>
      <View style={tw('gap-2')}>
        {volume.data ? (
          <Figure
            hasQuietDecimals={false}
            amount={formatCompactUsd(Number(volume.data.totalUsdVolume))}
            testID={ids.CAMPAIGN_VOLUME}
          />
        ) : volume.isLoading ? (
          <Skeleton height={64} width={220} />
        ) : null}
        <Text color={TextColor.TextAlternative}>
          {strings('rewards.perps_trading_campaign.caption', { count: PERPS_TRADING_MAX_WINNERS })}{' '}
          {describeCampaignTime(campaign)}
        </Text>
        {volume.hasError ? (
          <RewardsErrorBanner
            title={strings('rewards.perps_trading_campaign.volume_error')}
            description={strings('rewards.error.no_answer')}
            confirmButtonLabel={strings('rewards.try_again')}
            onConfirm={() => void volume.refetch()}
          />
        ) : null}
      </View>
      {isParticipant ? <OwnFigures campaignId={campaign.id} /> : null}
      <SectionDivider />
      <LeaderboardSection campaignId={campaign.id} leaderboard={leaderboard} />
      <TextButton onPress={() => openHelpLink(HYPERTRACKER_ATTRIBUTION_URL)} endIconName="Export">
        {strings('rewards.perps_trading_campaign.attribution')}
      </TextButton>
    </>
  );
}

/**
 * Mounted only for participants, so the member's position is not requested here for anyone else.
 */
function OwnFigures({ campaignId }: { campaignId: string }) {
  const tw = useTailwind();
  const mask = useMask();
  const { data, isLoading } = useCampaignResource('perpsTradingCampaignLeaderboardPositions', campaignId);
  // The fallback also replaces a minimum of 0, which keeps the division for the ruler from having
  // a zero divisor. With no minimum set and 10,000 dollars traded, the progress is 10,000 / 25,000
  // = 0.4.
  const needed = data?.minVolumeForEligibility || PERPS_QUALIFICATION_NOTIONAL_USD;
  // Without a position the volume counts as 0, so after a load that brought no data the ruler is
  // drawn empty.
  const traded = data?.volume ?? 0;
  // Only the member's own volume is masked; the amount needed is the same for others and stays
  // readable. The sentence also labels the ruler for screen readers, so the mask applies there
  // too.
  const progress = strings('rewards.perps_trading_campaign.progress', {
    volume: mask(formatWholeUsd(traded)),
    needed: formatWholeUsd(needed),
  });
  // The eligible flag sets both the tone and the text, not the ratio, so a full ruler alone does
  // not say qualified. The ruler waits for loading to end, since it would otherwise show 0 to a
  // member who has already traded.
  return (
    <View style={tw('gap-5')}>
      <StatRow>
        <StatCell
          label={strings('rewards.campaign.your_rank')}
          value={data ? formatPoints(data.rank) : '—'}
          isLoading={isLoading}
          valueSuffix={<RankSuffix total={data?.totalParticipants} />}
          testID={ids.CAMPAIGN_RANK}
        />
        <StatCell
          label={strings('rewards.campaign.profit')}
          value={data ? mask(formatSignedUsd(data.pnl)) : '—'}
          valueColor={toneOf(data?.pnl)}
          isLoading={isLoading}
        />
        <StatCell
          label={strings('rewards.campaign.volume')}
          value={data ? mask(formatCompactUsd(data.volume)) : '—'}
          isLoading={isLoading}
        />
      </StatRow>
      {isLoading ? null : (
        <View style={tw('gap-2')}>
          <ProgressRuler
            progress={traded / needed}
            tone={data?.eligible ? 'success' : 'primary'}
            accessibilityLabel={progress}
          />
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {data?.eligible ? strings('rewards.campaign.qualified') : progress}
          </Text>
        </View>
      )}
    </View>
  );
}

/**
 * Ignores the campaign that CampaignDetails passes in, because the button opens perps as a whole.
 * It disappears if perps is not offered, even while the campaign runs.
 */
const Action = () => <ActionButton action={perpsAction} label={strings('rewards.perps_trading_campaign.trade')} />;
