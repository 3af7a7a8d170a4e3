import { useOpenTradingSignalsSetup } from './useOpenTradingSignalsSetup';

/** Lets a follow wait until the user has chosen how to hear of its trades. */
export function useFollowWithNotificationSetup() {
  const openSetupIfNeeded = useOpenTradingSignalsSetup();
  return {
    async followWithSetup(skipSetup: boolean, action: () => Promise<void>): Promise<void> {
      if (skipSetup || !openSetupIfNeeded(action)) await action();
    },
  };
}
