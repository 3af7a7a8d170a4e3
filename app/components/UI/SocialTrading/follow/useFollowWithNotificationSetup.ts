import { useOpenTradingSignalsSetup } from './useOpenTradingSignalsSetup';

/** Follows a trader, and first offers to set up notifications if they are off. */
export function useFollowWithNotificationSetup() {
  const openSetupIfNeeded = useOpenTradingSignalsSetup();
  return {
    async followWithSetup(skipSetup: boolean, action: () => Promise<void>): Promise<void> {
      if (skipSetup || !openSetupIfNeeded(action)) await action();
    },
  };
}
