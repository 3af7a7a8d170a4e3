import { NoSeasonError, type SeasonStatusRecord, type UnlockedReward } from '@nembra/rewards-controller';
import { EngineHolder } from '~/core/Engine/holder';
import type { RewardsEventName } from '../hooks/useInvalidateByRewardEvents';
import { useRewardsResource } from '../hooks/useRewardsResource';

export type PreviousSeason = { status: SeasonStatusRecord; unlocked: UnlockedReward[] };

const EVENTS: readonly RewardsEventName[] = ['RewardsController:rewardClaimed'];

/** Returns the result and the rewards of the previous season, or null if there was none. */
export const usePreviousSeason = () => useRewardsResource<PreviousSeason | null>(load, EVENTS);

async function load(subscriptionId: string): Promise<PreviousSeason | null> {
  const messenger = EngineHolder.controllerMessenger;
  const season = await messenger.call('RewardsController:getSeasonMetadata', 'previous').catch((error) => {
    if (error instanceof NoSeasonError) return null;
    throw error;
  });
  if (!season) return null;
  const [status, unlocked] = await Promise.all([
    messenger.call('RewardsController:getSeasonStatus', subscriptionId, season.id),
    messenger.call('RewardsController:getUnlockedRewards', season.id, subscriptionId),
  ]);
  return status && { status, unlocked };
}
