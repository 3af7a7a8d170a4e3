/*
 * Fills the common campaign page for the competition on tokenised stocks. Content combines the
 * deposits, the member's position and a leaderboard by tier, and shows the member's own figures
 * and holdings only to participants. The chosen tier is kept in the store per campaign, where the
 * member's own tier is written as the first choice. The ineligibility worked out in Content is
 * handed down, so the banner, the rank and the positions agree on it.
 */
import { Button, SectionDivider, Text, TextColor, TextVariant } from '@nembra/design-system';
import type { Campaign } from '@nembra/rewards-controller';
import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { useDispatch } from 'react-redux';
import { ONDO_RESTRICTED_COUNTRIES } from '~/components/UI/TokenSecurity';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { setOndoCampaignLeaderboardSelectedTier } from '~/reducers/rewards';
import { RewardsInfoBanner } from '../../parts/banners';
import { REWARDS_VIEW_SELECTORS as ids } from '../../testIds';
import { formatPoints, formatUsd } from '../../utils/formatUtils';
import { navigateToRewardsRoute } from '../../utils/navigateToRewardsRoute';
import { OndoPrizePool } from '../CampaignPrizePool';
import { describeCampaignTime } from '../describeCampaignTime';
import { formatWholeUsd } from '../formatWholeUsd';
import { LeaderboardSection } from '../leaderboard/LeaderboardSection';
import { TierPicker } from '../leaderboard/TierPicker';
import { IneligibleTag } from '../leaderboard/tags';
import { formatRateOfReturn, ONDO_GM_TIER_MAX_WINNERS, useOndoLeaderboard } from '../leaderboard/useLeaderboards';
import {
  getCampaignTierNames,
  getTierMinNetDeposit,
  isCampaignIneligible,
  isExemptFromDeadline,
  ONDO_GM_REQUIRED_QUALIFIED_DAYS,
} from '../ondo/holdingRules';
import { OndoPositions } from '../ondo/OndoPositions';
import { StatCell, StatRow } from '../StatCell';
import { useCampaignResource } from '../useCampaignResource';
import { type CampaignContentProps, CampaignDetails } from './CampaignDetails';
import { RankSuffix } from './RankSuffix';
import { toneOf } from './toneOf';

/** The campaign for the best returns on tokenised stocks. */
export const OndoHoldingDetailsView = () => (
  <CampaignDetails
    pageType="ondo_campaign_details"
    Content={Content}
    Action={Action}
    blockedCountries={ONDO_RESTRICTED_COUNTRIES}
  />
);

/**
 * The prize pool and the leaderboard are there for all visitors; only the figures and positions
 * depend on participation.
 */
function Content({ campaign, isParticipant }: CampaignContentProps) {
  const dispatch = useDispatch();
  // What remains in load besides the data goes to the prize pool as it is, so the pool handles
  // loading and failure of the deposits itself.
  const { data: deposits, ...load } = useCampaignResource('ondoCampaignDeposits', campaign.id);
  const { data: position } = useCampaignResource('ondoCampaignLeaderboardPositions', campaign.id);
  // The tier parts are split off here because the picker needs them, while the rest is passed to
  // LeaderboardSection as one object.
  const { tiers, tier, ...leaderboard } = useOndoLeaderboard(campaign.id);
  const isIneligible = isCampaignIneligible(campaign, isExemptFromDeadline(position));

  // The leaderboard first shows the member's own tier.
  const ownTier = tiers.find((name) => name.toUpperCase() === position?.projectedTier.toUpperCase());
  // Runs when the page opens and when the member's tier changes, not after each refetch, because
  // the dependency is a plain string. A tier picked by hand thus survives until then. The names
  // are compared without regard to case, but the spelling from the leaderboard is stored: for
  // "mid" from the position, "MID" from the list is dispatched.
  useEffect(() => {
    if (ownTier) dispatch(setOndoCampaignLeaderboardSelectedTier({ campaignId: campaign.id, tier: ownTier }));
  }, [dispatch, campaign.id, ownTier]);

  // Null means that there is no least deposit to name for this tier, and the line above the
  // leaderboard is left out.
  const least = getTierMinNetDeposit(campaign.details.tiers, tier);
  // A campaign that names no tiers gives a length of 0, and the number of tiers in the leaderboard
  // is used instead.
  const winners = strings('rewards.ondo_campaign.prizes', {
    count: ONDO_GM_TIER_MAX_WINNERS,
    tiers: getCampaignTierNames(campaign).length || tiers.length,
  });
  return (
    <>
      <OndoPrizePool
        totalUsdDeposited={deposits?.totalUsdDeposited}
        {...load}
        caption={`${winners} ${describeCampaignTime(campaign)}`}
      />
      {isIneligible ? (
        <RewardsInfoBanner
          title={strings('rewards.ondo_campaign.too_late_title')}
          description={strings('rewards.ondo_campaign.too_late', { count: ONDO_GM_REQUIRED_QUALIFIED_DAYS })}
          testID={ids.CAMPAIGN_INELIGIBLE}
        />
      ) : null}
      {isParticipant ? <OwnFigures campaign={campaign} isIneligible={isIneligible} /> : null}
      {isParticipant ? <OndoPositions campaign={campaign} isIneligible={isIneligible} isShort /> : null}
      <SectionDivider />
      <LeaderboardSection campaignId={campaign.id} leaderboard={leaderboard}>
        {tier ? <TierPicker campaignId={campaign.id} tiers={tiers} tier={tier} /> : null}
        {least === null ? null : (
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {strings('rewards.ondo_campaign.tier_least', { amount: formatWholeUsd(least) })}
          </Text>
        )}
      </LeaderboardSection>
    </>
  );
}

/**
 * Until there is a position, rank, return and deposit show a dash, while the days start at 0 of
 * the required number. The deposit passes through the mask because it is an amount of the member's
 * money; the rank and the rate are shown as they are.
 */
function OwnFigures({ campaign, isIneligible }: { campaign: Campaign; isIneligible: boolean }) {
  const mask = useMask();
  // Requests the position under the same name and campaign id as Content does, so both must be
  // changed together.
  const { data, isLoading } = useCampaignResource('ondoCampaignLeaderboardPositions', campaign.id);
  return (
    <StatRow>
      <StatCell
        label={strings('rewards.campaign.your_rank')}
        value={data ? formatPoints(data.rank) : '—'}
        isLoading={isLoading}
        suffix={isIneligible ? <IneligibleTag /> : null}
        valueSuffix={<RankSuffix total={data?.totalParticipants} />}
        testID={ids.CAMPAIGN_RANK}
      />
      <StatCell
        label={strings('rewards.campaign.return')}
        value={data ? formatRateOfReturn(data.rateOfReturn) : '—'}
        valueColor={toneOf(data?.rateOfReturn)}
        isLoading={isLoading}
      />
      <StatCell
        label={strings('rewards.ondo_campaign.put_in')}
        value={data ? mask(formatUsd(data.netDeposit)) : '—'}
        isLoading={isLoading}
      />
      <StatCell
        label={strings('rewards.ondo_campaign.days')}
        value={`${data?.qualifiedDays ?? 0}/${ONDO_GM_REQUIRED_QUALIFIED_DAYS}`}
        isLoading={isLoading}
      />
    </StatRow>
  );
}

/**
 * CampaignDetails renders this only while the campaign is active and the member has joined.
 */
function Action({ campaign }: { campaign: Campaign }) {
  const navigation = useNavigation();
  // The campaign id goes along with the mode, so the token list knows for which campaign a
  // position is to be opened.
  const open = () =>
    navigateToRewardsRoute(navigation, RouteNames.REWARDS_ONDO_TOKENS_VIEW, {
      campaignId: campaign.id,
      mode: 'open_position',
    });
  // Without eligible assets there would be nothing to choose from on the next screen, so a missing
  // list hides the button just as an empty one does.
  return campaign.details.eligibleAssets?.length ? (
    <Button isFullWidth onPress={open} testID={ids.CAMPAIGN_ACTION}>
      {strings('rewards.ondo_campaign.buy')}
    </Button>
  ) : null;
}
