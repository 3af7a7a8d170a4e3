import type { TivraTokenReward } from '@nembra/rewards-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { useRewardsResource } from '../hooks/useRewardsResource';

const load = (subscriptionId: string) =>
  EngineHolder.controllerMessenger.call('RewardsController:getSeasonOneTivraRewardTokens', subscriptionId);

/** How many Tivra tokens the first season has brought. */
export function useTivraSeasonOneTokenReward() {
  const { data, isLoading, hasError, refetch } = useRewardsResource<TivraTokenReward>(load);
  return { tivraTokenReward: data ?? null, isLoading, error: hasError, refetch };
}
