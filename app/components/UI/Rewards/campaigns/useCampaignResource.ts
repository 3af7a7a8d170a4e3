import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useMemo } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import {
  type CampaignResourceName,
  type CampaignResources,
  setCampaignResourceData,
  setCampaignResourceFailed,
  setCampaignResourceLoading,
  setOndoCampaignLeaderboard,
} from '~/reducers/rewards';
import { selectCampaignResource, selectRewardsSubscriptionId } from '~/selectors/rewards';
import { type RewardsEventName, useInvalidateByRewardEvents } from '../hooks/useInvalidateByRewardEvents';
import { useLatestRequest } from '../hooks/useLatestRequest';

const EVENTS: readonly RewardsEventName[] = [
  'RewardsController:leaderboardPositionInvalidated',
  'RewardsController:portfolioPositionInvalidated',
];

const rewards = () => EngineHolder.context.RewardsController;
const READS: {
  [Name in CampaignResourceName]: (
    campaignId: string,
    subscriptionId: string,
  ) => Promise<CampaignResources[Name] | null>;
} = {
  ondoCampaignLeaderboards: (campaignId) => rewards().getOndoCampaignLeaderboard(campaignId),
  ondoCampaignLeaderboardPositions: (...ids) => rewards().getOndoCampaignLeaderboardPosition(...ids),
  ondoCampaignPortfolio: (...ids) => rewards().getOndoCampaignPortfolioPosition(...ids),
  ondoCampaignActivity: (campaignId, subscriptionId) =>
    rewards().getOndoCampaignActivity({ campaignId, subscriptionId }),
  ondoCampaignDeposits: (campaignId) => rewards().getOndoCampaignDeposits(campaignId),
  perpsTradingCampaignLeaderboards: (campaignId) => rewards().getPerpsTradingCampaignLeaderboard(campaignId),
  perpsTradingCampaignLeaderboardPositions: (...ids) => rewards().getPerpsTradingCampaignLeaderboardPosition(...ids),
  perpsTradingCampaignVolumes: (campaignId) => rewards().getPerpsTradingCampaignVolume(campaignId),
  predictThePitchLeaderboards: (campaignId) => rewards().getPredictThePitchLeaderboard(campaignId),
  predictThePitchLeaderboardPositions: (...ids) => rewards().getPredictThePitchLeaderboardPosition(...ids),
  predictThePitchPositions: (...ids) => rewards().getPredictThePitchPositions(...ids),
  predictThePitchPrizePools: (campaignId) => rewards().getPredictThePitchPrizePool(campaignId),
  moneyAccountSweepstakesStats: (...ids) => rewards().getMoneyAccountSweepstakesStatsMe(...ids),
  moneyAccountSweepstakesPrizePools: (campaignId) => rewards().getMoneyAccountSweepstakesPrizePool(campaignId),
  moneyAccountSweepstakesDrawProofs: (campaignId) => rewards().getMoneyAccountSweepstakesDrawProof(campaignId),
};

export type LoadedCampaignResource<Data> = {
  /** Null if there is none yet, or nothing was loaded. */
  data: Data | null;
  /** True while there is nothing to show yet. */
  isLoading: boolean;
  hasError: boolean;
  refetch(): Promise<void>;
};

/**
 * Returns one part of a campaign, and loads it whenever the screen gets the focus. If that fails, the earlier data
 * stay.
 */
export function useCampaignResource<Name extends CampaignResourceName>(
  name: Name,
  campaignId: string,
): LoadedCampaignResource<CampaignResources[Name]> {
  const dispatch = useDispatch();
  const owner = useSelector(selectRewardsSubscriptionId);
  const select = useMemo(() => selectCampaignResource(name, campaignId), [name, campaignId]);
  const entry = useSelector(select);
  const beginRequest = useLatestRequest();

  const refetch = useCallback(async () => {
    if (!owner) return;
    const request = beginRequest(owner, `${name} ${campaignId}`);
    dispatch(setCampaignResourceLoading({ name, campaignId, loading: true }));
    try {
      const data = await READS[name](campaignId, owner);
      if (!request.isWanted()) return;
      request.noteAnswer();
      if (name === 'ondoCampaignLeaderboards') {
        const leaderboard = data as CampaignResources['ondoCampaignLeaderboards'] | null;
        dispatch(setOndoCampaignLeaderboard({ campaignId, leaderboard }));
      } else dispatch(setCampaignResourceData({ name, campaignId, data }));
    } catch {
      if (request.isNewest()) dispatch(setCampaignResourceFailed({ name, campaignId, failed: true }));
    } finally {
      if (request.isNewest()) dispatch(setCampaignResourceLoading({ name, campaignId, loading: false }));
    }
  }, [dispatch, beginRequest, owner, name, campaignId]);

  const refetchSoon = useCallback(() => void refetch(), [refetch]);
  useFocusEffect(refetchSoon);
  useInvalidateByRewardEvents(EVENTS, refetchSoon);

  const data = entry?.data ?? null;
  return { data, isLoading: !data && (entry?.loading ?? true), hasError: entry?.error ?? false, refetch };
}
