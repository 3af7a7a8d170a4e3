import { TextButton, ToastSeverity, toast } from '@nembra/design-system';
import type { Campaign } from '@nembra/rewards-controller';
import { useEffect, useMemo, useState } from 'react';
import { useDispatch, useSelector, useStore } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import {
  buildCampaignOutcomeToastCompositeKey,
  dismissCampaignOutcomeToast,
  setCampaignParticipantStatus,
} from '~/reducers/rewards';
import { selectCampaignParticipantOptedIn, selectRewardsSubscriptionId } from '~/selectors/rewards';
import type { RootState } from '~/store/types';
import { openRewards } from '../../utils/navigateToRewardsRoute';
import { getCampaignStatus } from '../campaignKinds';
import { useCampaigns } from '../useCampaigns';
import {
  ONDO_OUTCOME,
  type OutcomeKind,
  PERPS_TRADING_OUTCOME,
  PREDICT_THE_PITCH_OUTCOME,
  SWEEPSTAKES_OUTCOME,
} from './outcomeKinds';

/** Weekly draws become many. Whoever stays away longer finds the older ones in the list of campaigns. */
const MOST_ENDED = 5;

export const useOndoOutcomeToast = () => useCampaignOutcomeToast(ONDO_OUTCOME);
export const usePerpsTradingCampaignEndedOutcomeToast = () => useCampaignOutcomeToast(PERPS_TRADING_OUTCOME);
export const useGetPredictThePitchOutcomeToast = () => useCampaignOutcomeToast(PREDICT_THE_PITCH_OUTCOME);
export const useMoneyAccountSweepstakesOutcomeToast = () => useCampaignOutcomeToast(SWEEPSTAKES_OUTCOME);

/** Mounted where a member is at home. */
export function CampaignOutcomeToasts() {
  useOndoOutcomeToast();
  usePerpsTradingCampaignEndedOutcomeToast();
  useGetPredictThePitchOutcomeToast();
  useMoneyAccountSweepstakesOutcomeToast();
  return null;
}

// Two toasts at once would hide the first.
let shownKey: string | undefined;

/** Tells a member once how each campaign of a kind has ended, and leads on from there. */
export function useCampaignOutcomeToast({
  campaignType,
  useOutcome,
  getWinnerNavigation,
  getNonWinnerNavigation,
}: OutcomeKind): void {
  const dispatch = useDispatch();
  const subscriptionId = useSelector(selectRewardsSubscriptionId);
  const dismissed = useSelector(({ rewards }: RootState) => rewards.dismissedCampaignOutcomeToasts);
  const { campaigns } = useCampaigns();
  const ended = useMemo(
    () =>
      campaigns
        .filter((campaign) => campaign.type === campaignType && getCampaignStatus(campaign) === 'complete')
        .sort((a, b) => Date.parse(b.endDate) - Date.parse(a.endDate))
        .slice(0, MOST_ENDED),
    [campaigns, campaignType],
  );
  useParticipations(ended);

  const keyOf = ({ id }: Campaign) => buildCampaignOutcomeToastCompositeKey(campaignType, subscriptionId ?? '', id);
  const campaign = useSelector((state: RootState) =>
    ended.find((one) => !dismissed[keyOf(one)] && selectCampaignParticipantOptedIn(subscriptionId, one.id)(state)),
  );
  const { outcome } = useOutcome(campaign?.id);
  const key = campaign && keyOf(campaign);
  const hasWon = outcome?.status === 'won';
  const isDecided = hasWon || outcome?.status === 'lost';

  // biome-ignore lint/correctness/useExhaustiveDependencies: another toast that has gone makes room for this one
  useEffect(() => {
    if (!campaign || !key || !isDecided || shownKey !== undefined) return;
    shownKey = key;
    const { route, params } = hasWon ? getWinnerNavigation(campaign) : getNonWinnerNavigation(campaign);
    const name = campaign.name ?? strings('rewards.campaign.one');
    toast({
      title: strings(hasWon ? 'rewards.campaign_outcome.toast_won' : 'rewards.campaign_outcome.toast_lost', { name }),
      severity: hasWon ? ToastSeverity.Success : ToastSeverity.Default,
      action: (
        <TextButton onPress={() => openRewards(route, params)} testID="campaign-outcome-toast-button">
          {strings(hasWon ? 'rewards.campaign_outcome.see_prize' : 'rewards.campaign_outcome.see_result')}
        </TextButton>
      ),
      onDismiss: () => {
        shownKey = undefined;
        dispatch(dismissCampaignOutcomeToast(key));
      },
      testID: 'campaign-outcome-toast',
    });
  }, [key, isDecided, hasWon, dismissed]);
}

/** Finds out in which of these the member took part. */
function useParticipations(campaigns: readonly Campaign[]): void {
  const dispatch = useDispatch();
  const store = useStore<RootState>();
  const subscriptionId = useSelector(selectRewardsSubscriptionId);
  const [asked] = useState(() => new Set<string>());
  useEffect(() => {
    if (!subscriptionId) return;
    for (const { id: campaignId } of campaigns) {
      const key = `${subscriptionId} ${campaignId}`;
      if (asked.has(key)) continue;
      asked.add(key);
      EngineHolder.context.RewardsController.getCampaignParticipantStatus(campaignId, subscriptionId).then(
        (status) => {
          if (selectRewardsSubscriptionId(store.getState()) !== subscriptionId) return;
          dispatch(setCampaignParticipantStatus({ subscriptionId, campaignId, status }));
        },
        // Asked again when the list of campaigns is next read.
        () => asked.delete(key),
      );
    }
  }, [campaigns, subscriptionId, dispatch, store, asked]);
}
