import { correctedNow } from '@nembra/controller-host';
import { TextButton, ToastSeverity, toast } from '@nembra/design-system';
import type { Campaign } from '@nembra/rewards-controller';
import { useIsFocused } from '@react-navigation/native';
import { useEffect, useMemo, useState } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { buildCampaignOutcomeToastCompositeKey, dismissCampaignOutcomeToast } from '~/reducers/rewards';
import { selectCampaignParticipantOptedIn, selectRewardsSubscriptionId } from '~/selectors/rewards';
import type { RootState } from '~/store/types';
import { openRewards } from '../../utils/navigateToRewardsRoute';
import { getCampaignStatus } from '../campaignKinds';
import { useCampaigns, useParticipations } from '../useCampaigns';
import {
  ONDO_OUTCOME,
  type OutcomeKind,
  PERPS_TRADING_OUTCOME,
  PREDICT_THE_PITCH_OUTCOME,
  SWEEPSTAKES_OUTCOME,
} from './outcomeKinds';

/** Weekly draws add up. Only the latest ones get a toast; the list of campaigns shows the others. */
const MOST_ENDED = 5;
const LOSS_IS_OLD_MS = 14 * 24 * 60 * 60_000;

export const useOndoOutcomeToast = () => useCampaignOutcomeToast(ONDO_OUTCOME);
export const usePerpsTradingCampaignEndedOutcomeToast = () => useCampaignOutcomeToast(PERPS_TRADING_OUTCOME);
export const useGetPredictThePitchOutcomeToast = () => useCampaignOutcomeToast(PREDICT_THE_PITCH_OUTCOME);
export const useMoneyAccountSweepstakesOutcomeToast = () => useCampaignOutcomeToast(SWEEPSTAKES_OUTCOME);

/** Mounted in the rewards' home. */
export function CampaignOutcomeToasts() {
  // The toast appears only there, because it could cover other screens, for example the heading of a confirmation.
  return useIsFocused() ? <OutcomeToasts /> : null;
}

function OutcomeToasts() {
  useOndoOutcomeToast();
  usePerpsTradingCampaignEndedOutcomeToast();
  useGetPredictThePitchOutcomeToast();
  useMoneyAccountSweepstakesOutcomeToast();
  return null;
}

// Only one toast is shown at a time, because a second one would hide the first.
let shownKey: string | undefined;

/** Shows a member once how each campaign of a kind has ended, with a button to the result. */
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
  const [undecided, setUndecided] = useState<readonly string[]>([]);
  const isDue = (one: Campaign) => !dismissed[keyOf(one)] && !undecided.includes(keyOf(one));
  const campaign = useSelector((state: RootState) =>
    ended.find((one) => isDue(one) && selectCampaignParticipantOptedIn(subscriptionId, one.id)(state)),
  );
  const { outcome, isLoading } = useOutcome(campaign?.id);
  const key = campaign && keyOf(campaign);
  const hasWon = outcome?.status === 'won';
  const isDecided = hasWon || outcome?.status === 'lost';

  // A campaign without a result yet must not hide that the member has won an earlier one.
  useEffect(() => {
    if (key && !isLoading && !isDecided) setUndecided((before) => [...before, key]);
  }, [key, isLoading, isDecided]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: this toast is shown when another one closes
  useEffect(() => {
    if (!campaign || !key || !isDecided || shownKey !== undefined) return;
    // On a new phone, old losses would all be shown again, so they are skipped.
    if (!hasWon && correctedNow() - Date.parse(campaign.endDate) > LOSS_IS_OLD_MS) {
      dispatch(dismissCampaignOutcomeToast(key));
      return;
    }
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
