/*
 * Loads the first season's token reward for a subscription through the shared resource hook.
 */
import type { TivraTokenReward } from '@nembra/rewards-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { useRewardsResource } from '../hooks/useRewardsResource';

/**
 * Defined outside the hook so that its identity is the same on every render.
 */
const load = (subscriptionId: string) =>
  EngineHolder.controllerMessenger.call('RewardsController:getSeasonOneTivraRewardTokens', subscriptionId);

/** Returns the number of Tivra tokens from the first season. */
export function useTivraSeasonOneTokenReward() {
  const { data, isLoading, hasError, refetch } = useRewardsResource<TivraTokenReward>(load);
  // Null stands for data that is not there, and `error` is a flag, not a message.
  return { tivraTokenReward: data ?? null, isLoading, error: hasError, refetch };
}
