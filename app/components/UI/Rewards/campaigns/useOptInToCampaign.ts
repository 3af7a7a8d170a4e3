/*
 * Sends the join request through the rewards controller, then puts the returned status into the
 * Redux store under the subscription and the campaign. The busy flag and the error text are local
 * state, so each component that calls the hook has its own pair.
 */
import { useCallback, useState } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { setCampaignParticipantStatus } from '~/reducers/rewards';
import { selectRewardsSubscriptionId } from '~/selectors/rewards';
import { handleRewardsErrorMessage } from '../utils/handleRewardsErrorMessage';
import { startReadingParticipation } from './useCampaigns';

/** Lets the member join a campaign. A failure is returned as a text, and also thrown. */
export function useOptInToCampaign() {
  const dispatch = useDispatch();
  const subscriptionId = useSelector(selectRewardsSubscriptionId);
  const [isOptingIn, setIsOptingIn] = useState(false);
  const [optInError, setOptInError] = useState<string>();

  const optInToCampaign = useCallback(
    async (campaignId: string) => {
      // Without a subscription nothing is sent, and the flag and an earlier error stay as they
      // were. Callers must tell this null from a status.
      if (!subscriptionId) return null;
      setIsOptingIn(true);
      setOptInError(undefined);
      try {
        const status = await EngineHolder.controllerMessenger.call(
          'RewardsController:optInToCampaign',
          campaignId,
          subscriptionId,
        );
        startReadingParticipation(campaignId, subscriptionId).noteAnswer();
        dispatch(setCampaignParticipantStatus({ subscriptionId, campaignId, status }));
        return status;
      } catch (error) {
        setOptInError(handleRewardsErrorMessage(error));
        throw error;
      } finally {
        // Runs after success and after the rethrow above, so a failed request cannot leave the
        // flag set.
        setIsOptingIn(false);
      }
    },
    [dispatch, subscriptionId],
  );
  const clearOptInError = useCallback(() => setOptInError(undefined), []);
  return { optInToCampaign, isOptingIn, optInError, clearOptInError };
}
