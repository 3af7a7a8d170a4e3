import { type Campaign, CampaignType } from '@nembra/rewards-controller';
import { type RouteName, RouteNames } from '~/navigation/routes';
import {
  type ParticipantOutcome,
  useGetPredictThePitchOutcome,
  useMoneyAccountSweepstakesOutcome,
  useOndoCampaignParticipantOutcome,
  usePerpsTradingCampaignParticipantOutcome,
} from './useCampaignParticipantOutcome';

type Target = { route: RouteName; params: { campaignId: string; campaignName?: string } };

/** A campaign with winners: how its outcome is loaded, and which screen each outcome opens. */
export type OutcomeKind = {
  campaignType: CampaignType;
  useOutcome(campaignId: string | undefined): ParticipantOutcome;
  getWinnerNavigation(campaign: Campaign): Target;
  getNonWinnerNavigation(campaign: Campaign): Target;
};

const define = (
  campaignType: CampaignType,
  useOutcome: OutcomeKind['useOutcome'],
  winnerRoute: RouteName,
  detailsRoute: RouteName,
): OutcomeKind => ({
  campaignType,
  useOutcome,
  getWinnerNavigation: ({ id, name }) => ({
    route: winnerRoute,
    params: { campaignId: id, campaignName: name ?? '' },
  }),
  getNonWinnerNavigation: ({ id }) => ({ route: detailsRoute, params: { campaignId: id } }),
});

export const ONDO_OUTCOME = define(
  CampaignType.ONDO_HOLDING,
  useOndoCampaignParticipantOutcome,
  RouteNames.REWARDS_ONDO_CAMPAIGN_WINNING_VIEW,
  RouteNames.REWARDS_ONDO_CAMPAIGN_DETAILS_VIEW,
);
export const PERPS_TRADING_OUTCOME = define(
  CampaignType.PERPS_TRADING,
  usePerpsTradingCampaignParticipantOutcome,
  RouteNames.REWARDS_PERPS_TRADING_CAMPAIGN_WINNING_VIEW,
  RouteNames.REWARDS_PERPS_TRADING_CAMPAIGN_DETAILS_VIEW,
);
export const PREDICT_THE_PITCH_OUTCOME = define(
  CampaignType.PREDICT_THE_PITCH,
  useGetPredictThePitchOutcome,
  RouteNames.REWARDS_PREDICT_THE_PITCH_CAMPAIGN_WINNING_VIEW,
  RouteNames.REWARDS_PREDICT_THE_PITCH_CAMPAIGN_DETAILS_VIEW,
);
export const SWEEPSTAKES_OUTCOME = define(
  CampaignType.MONEY_ACCOUNT_SWEEPSTAKES,
  useMoneyAccountSweepstakesOutcome,
  RouteNames.REWARDS_MONEY_ACCOUNT_SWEEPSTAKES_CAMPAIGN_WINNING_VIEW,
  RouteNames.REWARDS_MONEY_ACCOUNT_SWEEPSTAKES_CAMPAIGN_DETAILS_VIEW,
);

const KINDS = [ONDO_OUTCOME, PERPS_TRADING_OUTCOME, PREDICT_THE_PITCH_OUTCOME, SWEEPSTAKES_OUTCOME];

export const findOutcomeKind = (type: string) => KINDS.find(({ campaignType }) => campaignType === type);
