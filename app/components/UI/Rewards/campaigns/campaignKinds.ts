/*
 * Holds the rules that campaign screens share: which phase a campaign is in, which route shows its
 * details, and how weekly draws form a series. The phase is derived from the two dates and the
 * corrected clock at each call, so callers must ask again as time passes.
 */
import { correctedNow } from '@nembra/controller-host';
import { type Campaign, CampaignType } from '@nembra/rewards-controller';
import { type RouteName, RouteNames } from '~/navigation/routes';

export type CampaignStatus = 'upcoming' | 'active' | 'complete';

export function getCampaignStatus({ startDate, endDate }: Pick<Campaign, 'startDate' | 'endDate'>): CampaignStatus {
  // The start belongs to the campaign and the end does not: at exactly endDate it is already
  // complete. An end that cannot be parsed gives NaN, which fails the comparison and also reads as
  // complete.
  const now = correctedNow();
  if (now < Date.parse(startDate)) return 'upcoming';
  return now < Date.parse(endDate) ? 'active' : 'complete';
}

type CampaignKind = {
  details: RouteName;
  /** Whether a tour comes before the details until the member has joined. */
  hasTour: boolean;
};

export const CAMPAIGN_KINDS: Readonly<Record<CampaignType, CampaignKind>> = {
  [CampaignType.ONDO_HOLDING]: { details: RouteNames.REWARDS_ONDO_CAMPAIGN_DETAILS_VIEW, hasTour: true },
  [CampaignType.PERPS_TRADING]: { details: RouteNames.REWARDS_PERPS_TRADING_CAMPAIGN_DETAILS_VIEW, hasTour: true },
  [CampaignType.PREDICT_THE_PITCH]: {
    details: RouteNames.REWARDS_PREDICT_THE_PITCH_CAMPAIGN_DETAILS_VIEW,
    hasTour: true,
  },
  [CampaignType.MONEY_ACCOUNT_SWEEPSTAKES]: {
    details: RouteNames.REWARDS_MONEY_ACCOUNT_SWEEPSTAKES_CAMPAIGN_DETAILS_VIEW,
    hasTour: false,
  },
  [CampaignType.SEASON_1]: { details: RouteNames.REWARDS_SEASON_ONE_CAMPAIGN_DETAILS_VIEW, hasTour: false },
};

/** Returns undefined for a kind that this version does not know. */
export const findCampaignKind = (type: string): CampaignKind | undefined =>
  Object.hasOwn(CAMPAIGN_KINDS, type) ? CAMPAIGN_KINDS[type as CampaignType] : undefined;

export type SweepstakesSeries = { id: string; weeks: Campaign[] };

/** Groups the weekly draws by series, each in the order of its weeks. */
export function getMoneyAccountSweepstakesSeries(campaigns: readonly Campaign[]): SweepstakesSeries[] {
  // A Map keeps the order of insertion, so the series come out in the order in which their first
  // draws appear in the list.
  const series = new Map<string, Campaign[]>();
  for (const campaign of campaigns) {
    const id = campaign.details.series?.id;
    if (campaign.type === CampaignType.MONEY_ACCOUNT_SWEEPSTAKES && id) {
      series.set(id, [...(series.get(id) ?? []), campaign]);
    }
  }
  // A draw without a week counts as 0 and goes first. Weeks 3, 1, 2 become 1, 2, 3; the sort
  // changes only the arrays built above, not the caller's list.
  const weekOf = ({ details }: Campaign) => details.series?.week ?? 0;
  return [...series].map(([id, weeks]) => ({ id, weeks: weeks.sort((a, b) => weekOf(a) - weekOf(b)) }));
}
