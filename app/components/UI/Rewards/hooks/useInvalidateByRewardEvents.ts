import type { RewardsControllerEvents } from '@nembra/rewards-controller';
import { useEffect } from 'react';
import { EngineHolder } from '~/core/Engine/holder';

export type RewardsEventName = Exclude<RewardsControllerEvents['type'], 'RewardsController:stateChange'>;

/** Calls a handler on any of these rewards events. Pass a stable list and a stable handler. */
export function useInvalidateByRewardEvents(events: readonly RewardsEventName[], handler: () => void): void {
  useEffect(() => {
    const messenger = EngineHolder.controllerMessenger;
    // A new function for each effect, because the same one cannot be subscribed twice.
    const onEvent = () => handler();
    for (const event of events) messenger.subscribe(event, onEvent);
    return () => {
      for (const event of events) messenger.unsubscribe(event, onEvent);
    };
  }, [events, handler]);
}
