/*
 * Sends a claim to the rewards controller for the current subscription, and keeps the busy flag
 * and the error text for the calling sheet. Since a refusal is both stored as text and thrown
 * again, callers have to catch it even if they only display the text.
 */
import type { ClaimDetails } from '@nembra/rewards-controller';
import { useCallback, useState } from 'react';
import { useStore } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { selectRewardsSubscriptionId } from '~/selectors/rewards';
import type { RootState } from '~/store/types';
import { handleRewardsErrorMessage } from '../utils/handleRewardsErrorMessage';

/** `claimReward` resolves with whether the reward was claimed, and throws the programme's refusal. */
export function useClaimReward() {
  // Holding the store instead of selecting from it lets `claimReward` read the subscription at the
  // moment of the call, and keeps the callback's identity stable.
  const store = useStore<RootState>();
  const [isClaimingReward, setIsClaimingReward] = useState(false);
  const [claimRewardError, setClaimRewardError] = useState<string>();

  const claimReward = useCallback(
    async (rewardId: string, details: ClaimDetails = {}): Promise<boolean> => {
      const subscriptionId = selectRewardsSubscriptionId(store.getState());
      // This case resolves to false instead of throwing, and the busy flag is never raised.
      if (!subscriptionId) {
        setClaimRewardError(strings('rewards.claim_reward_error.no_subscription'));
        return false;
      }
      setIsClaimingReward(true);
      setClaimRewardError(undefined);
      try {
        await EngineHolder.controllerMessenger.call('RewardsController:claimReward', rewardId, subscriptionId, details);
        return true;
      } catch (error) {
        setClaimRewardError(handleRewardsErrorMessage(error));
        throw error;
      } finally {
        setIsClaimingReward(false);
      }
    },
    [store],
  );
  const clearClaimRewardError = useCallback(() => setClaimRewardError(undefined), []);
  return { claimReward, isClaimingReward, claimRewardError, clearClaimRewardError };
}
