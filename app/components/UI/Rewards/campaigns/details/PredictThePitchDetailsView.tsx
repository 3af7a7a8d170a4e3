/*
 * Builds the details page of the Predict the Pitch campaign by giving CampaignDetails a body and
 * an action button. The body loads the prize pool and the leaderboard by campaign id, and adds the
 * member's own figures and portfolio only for a participant. Those figures come from the same
 * position resource that usePitchLeaderboard reads to place the member on the board. Of the four
 * figures, only the volume passes through the mask.
 */
import { SectionDivider } from '@nembra/design-system';
import { predictAction } from '~/components/UI/Predict';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import { REWARDS_VIEW_SELECTORS as ids } from '../../testIds';
import { formatCompactUsd, formatPoints } from '../../utils/formatUtils';
import { PredictThePitchPrizePool } from '../CampaignPrizePool';
import { getCampaignStatus } from '../campaignKinds';
import { describeCampaignTime } from '../describeCampaignTime';
import { LeaderboardSection } from '../leaderboard/LeaderboardSection';
import {
  formatRateOfReturn,
  PREDICT_THE_PITCH_CAMPAIGN_MAX_WINNERS,
  usePitchLeaderboard,
} from '../leaderboard/useLeaderboards';
import { PredictThePitchPortfolioSection } from '../portfolio/PredictThePitchPortfolio';
import { StatCell, StatRow } from '../StatCell';
import { useCampaignResource } from '../useCampaignResource';
import { ActionButton } from './ActionButton';
import { type CampaignContentProps, CampaignDetails } from './CampaignDetails';
import { RankSuffix } from './RankSuffix';
import { toneOf } from './toneOf';

/** The campaign for the best predictions. */
export const PredictThePitchDetailsView = () => (
  <CampaignDetails pageType="predict_the_pitch_campaign_details" Content={Content} Action={Action} />
);

function Content({ campaign, isParticipant }: CampaignContentProps) {
  // The data goes to the prize pool under its own prop, and the rest of the resource, such as its
  // loading state, is spread beside it.
  const { data: prizePool, ...pool } = useCampaignResource('predictThePitchPrizePools', campaign.id);
  // While the campaign is upcoming the board is a preview, which leaves out the crowns on the
  // leading ranks.
  const leaderboard = usePitchLeaderboard(campaign.id, { isPreview: getCampaignStatus(campaign) === 'upcoming' });
  const winners = strings('rewards.campaign.prizes_for_top', { count: PREDICT_THE_PITCH_CAMPAIGN_MAX_WINNERS });
  return (
    <>
      <PredictThePitchPrizePool
        prizePool={prizePool}
        {...pool}
        caption={`${winners} ${describeCampaignTime(campaign)}`}
      />
      {isParticipant ? <OwnFigures campaignId={campaign.id} /> : null}
      <SectionDivider />
      <LeaderboardSection campaignId={campaign.id} leaderboard={leaderboard} />
      {isParticipant ? <PredictThePitchPortfolioSection campaignId={campaign.id} /> : null}
    </>
  );
}

function OwnFigures({ campaignId }: { campaignId: string }) {
  const mask = useMask();
  // Until there is a position, the cells show a dash and RankSuffix renders nothing, because its
  // total is undefined.
  const { data, isLoading } = useCampaignResource('predictThePitchLeaderboardPositions', campaignId);
  // With 3 markets traded and a minimum of 5 this gives "3/5". It is shown only while the position
  // is not eligible; an eligible member sees the traded count alone.
  const markets = data && `${formatPoints(data.marketsTraded)}/${formatPoints(data.minimumMarketsTraded)}`;
  return (
    <StatRow>
      <StatCell
        label={strings('rewards.campaign.your_rank')}
        value={data ? formatPoints(data.rank) : '—'}
        isLoading={isLoading}
        valueSuffix={<RankSuffix total={data?.totalParticipants} />}
        testID={ids.CAMPAIGN_RANK}
      />
      <StatCell
        label={strings('rewards.campaign.return')}
        value={data ? formatRateOfReturn(data.roi) : '—'}
        valueColor={toneOf(data?.roi)}
        isLoading={isLoading}
      />
      <StatCell
        label={strings('rewards.campaign.volume')}
        value={data ? mask(formatCompactUsd(data.volume)) : '—'}
        isLoading={isLoading}
      />
      <StatCell
        label={strings('rewards.predict_the_pitch_campaign.markets')}
        // While the member does not qualify yet, shows how many markets are needed.
        value={data ? (data.eligible ? formatPoints(data.marketsTraded) : `${markets}`) : '—'}
        isLoading={isLoading}
      />
    </StatRow>
  );
}

/**
 * Unlike the two functions above, this constant is not hoisted. The view may still refer to it,
 * since it reads it on rendering, after the module has been evaluated.
 */
const Action = () => (
  <ActionButton action={predictAction} label={strings('rewards.predict_the_pitch_campaign.predict')} />
);
