import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { CampaignMechanicsView } from './CampaignMechanicsView';
import { CampaignsView } from './CampaignsView';
import { CampaignTourStep } from './CampaignTourStep';
import { OndoHoldingDetailsView } from './details/OndoHoldingDetailsView';
import { PerpsTradingDetailsView } from './details/PerpsTradingDetailsView';
import { PredictThePitchDetailsView } from './details/PredictThePitchDetailsView';
import { SeasonOneDetailsView } from './details/SeasonOneDetailsView';
import { SweepstakesDetailsView } from './details/SweepstakesDetailsView';
import { CampaignLeaderboardView } from './leaderboard/CampaignLeaderboardView';
import { OndoTokenList } from './ondo/OndoTokenList';
import {
  OndoCampaignWinningView,
  PerpsTradingCampaignWinningView,
  PredictThePitchCampaignWinningView,
  SweepstakesCampaignWinningView,
} from './outcome/CampaignWinningView';
import { CampaignPortfolioView } from './portfolio/CampaignPortfolioView';
import { CampaignDrawView } from './sweepstakes/CampaignDrawView';

/** One entry for each page of a campaign. They open above the dashboard. */
export const CAMPAIGN_SCREENS: ScreenTable = {
  [RouteNames.REWARDS_CAMPAIGNS_VIEW]: { getComponent: () => CampaignsView },
  [RouteNames.REWARDS_CAMPAIGN_TOUR_STEP]: { getComponent: () => CampaignTourStep },
  [RouteNames.REWARDS_CAMPAIGN_MECHANICS_VIEW]: { getComponent: () => CampaignMechanicsView },
  [RouteNames.REWARDS_CAMPAIGN_LEADERBOARD_VIEW]: { getComponent: () => CampaignLeaderboardView },
  [RouteNames.REWARDS_CAMPAIGN_PORTFOLIO_VIEW]: { getComponent: () => CampaignPortfolioView },
  [RouteNames.REWARDS_CAMPAIGN_DRAW_VIEW]: { getComponent: () => CampaignDrawView },
  [RouteNames.REWARDS_ONDO_TOKENS_VIEW]: { getComponent: () => OndoTokenList },
  [RouteNames.REWARDS_ONDO_CAMPAIGN_DETAILS_VIEW]: { getComponent: () => OndoHoldingDetailsView },
  [RouteNames.REWARDS_PERPS_TRADING_CAMPAIGN_DETAILS_VIEW]: { getComponent: () => PerpsTradingDetailsView },
  [RouteNames.REWARDS_PREDICT_THE_PITCH_CAMPAIGN_DETAILS_VIEW]: { getComponent: () => PredictThePitchDetailsView },
  [RouteNames.REWARDS_MONEY_ACCOUNT_SWEEPSTAKES_CAMPAIGN_DETAILS_VIEW]: {
    getComponent: () => SweepstakesDetailsView,
  },
  [RouteNames.REWARDS_SEASON_ONE_CAMPAIGN_DETAILS_VIEW]: { getComponent: () => SeasonOneDetailsView },
  [RouteNames.REWARDS_ONDO_CAMPAIGN_WINNING_VIEW]: { getComponent: () => OndoCampaignWinningView },
  [RouteNames.REWARDS_PERPS_TRADING_CAMPAIGN_WINNING_VIEW]: { getComponent: () => PerpsTradingCampaignWinningView },
  [RouteNames.REWARDS_PREDICT_THE_PITCH_CAMPAIGN_WINNING_VIEW]: {
    getComponent: () => PredictThePitchCampaignWinningView,
  },
  [RouteNames.REWARDS_MONEY_ACCOUNT_SWEEPSTAKES_CAMPAIGN_WINNING_VIEW]: {
    getComponent: () => SweepstakesCampaignWinningView,
  },
};
