import type { RewardsControllerEvents } from '@nembra/rewards-controller';
import { useEffect } from 'react';
import { EngineHolder } from '~/core/Engine/holder';

export type RewardsEventName = Exclude<RewardsControllerEvents['type'], 'RewardsController:stateChange'>;

/** Runs a refresh whenever the rewards change in one of these ways. Hand over a list and a handler that stay the same. */
export function useInvalidateByRewardEvents(events: readonly RewardsEventName[], handler: () => void): void {
  useEffect(() => {
    const messenger = EngineHolder.controllerMessenger;
    // Each time a function of its own: the same one cannot be subscribed twice.
    const onEvent = () => handler();
    for (const event of events) messenger.subscribe(event, onEvent);
    return () => {
      for (const event of events) messenger.unsubscribe(event, onEvent);
    };
  }, [events, handler]);
}
