import type { CampaignOutcome } from '@nembra/rewards-controller';
import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useMemo, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectCampaignParticipantOptedIn, selectRewardsSubscriptionId } from '~/selectors/rewards';

export type OutcomeAction =
  | 'RewardsController:getOndoCampaignParticipantOutcome'
  | 'RewardsController:getPerpsTradingCampaignParticipantOutcome'
  | 'RewardsController:getPredictThePitchParticipantOutcome'
  | 'RewardsController:getMoneyAccountSweepstakesParticipantOutcome';

export type ParticipantOutcome = { outcome: CampaignOutcome | null; isLoading: boolean; hasError: boolean };

const NOTHING: ParticipantOutcome = { outcome: null, isLoading: false, hasError: false };

/**
 * Returns how a campaign has ended for the member, and requests it whenever the screen gets the focus. An answer for
 * another subscription or campaign is not used.
 */
export function useCampaignParticipantOutcome(
  campaignId: string | undefined,
  { messengerAction }: { messengerAction: OutcomeAction },
): ParticipantOutcome {
  const subscriptionId = useSelector(selectRewardsSubscriptionId);
  const select = useMemo(
    () => selectCampaignParticipantOptedIn(subscriptionId, campaignId),
    [subscriptionId, campaignId],
  );
  const isParticipant = useSelector(select);
  const isWanted = subscriptionId !== null && campaignId !== undefined && isParticipant;
  const key = isWanted ? `${messengerAction} ${subscriptionId} ${campaignId}` : '';
  const [loaded, setLoaded] = useState({ key: '', ...NOTHING });
  const wantedKey = useRef<string>(undefined);

  useFocusEffect(
    useCallback(() => {
      wantedKey.current = key;
      if (!isWanted) return setLoaded({ key, ...NOTHING });
      const settle = (change: Partial<ParticipantOutcome>) => {
        if (wantedKey.current !== key) return;
        setLoaded((before) => ({ ...(before.key === key ? before : { key, ...NOTHING }), ...change }));
      };
      settle({ isLoading: true, hasError: false });
      EngineHolder.controllerMessenger.call(messengerAction, campaignId, subscriptionId).then(
        (outcome) => settle({ outcome, isLoading: false }),
        () => settle({ outcome: null, isLoading: false, hasError: true }),
      );
    }, [isWanted, key, messengerAction, campaignId, subscriptionId]),
  );
  const { key: loadedKey, ...state } = loaded;
  // Also true before the request, so that nobody takes a missing answer for a missing outcome.
  return loadedKey === key ? state : { ...NOTHING, isLoading: isWanted };
}

export const useOndoCampaignParticipantOutcome = (campaignId: string | undefined) =>
  useCampaignParticipantOutcome(campaignId, {
    messengerAction: 'RewardsController:getOndoCampaignParticipantOutcome',
  });
export const usePerpsTradingCampaignParticipantOutcome = (campaignId: string | undefined) =>
  useCampaignParticipantOutcome(campaignId, {
    messengerAction: 'RewardsController:getPerpsTradingCampaignParticipantOutcome',
  });
export const useGetPredictThePitchOutcome = (campaignId: string | undefined) =>
  useCampaignParticipantOutcome(campaignId, {
    messengerAction: 'RewardsController:getPredictThePitchParticipantOutcome',
  });
export const useMoneyAccountSweepstakesOutcome = (campaignId: string | undefined) =>
  useCampaignParticipantOutcome(campaignId, {
    messengerAction: 'RewardsController:getMoneyAccountSweepstakesParticipantOutcome',
  });
