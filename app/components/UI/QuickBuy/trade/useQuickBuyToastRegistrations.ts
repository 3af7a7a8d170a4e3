import { useEffect, useMemo } from 'react';
import type { ToastRef } from '~/component-library/components/Toast';
import type { ToastRegistration } from '~/components/UI/ControllerEventToastBridge';
import { registerNotificationSkipPredicate } from '~/core/NotificationManager';
import { resolveQuickBuyTerminalToast } from './resolveQuickBuyTerminalToast';
import { getTrackedQuickBuyTradeIds, isQuickBuyTransaction } from './tradeRegistry';

/** What has quick buys told of when they end, and keeps the ordinary notices about them away. */
export function useQuickBuyToastRegistrations(): readonly ToastRegistration[] {
  useEffect(() => registerNotificationSkipPredicate(isQuickBuyTransaction), []);
  return useMemo(() => {
    const handler = (_payload: unknown, toasts: ToastRef) => {
      for (const id of getTrackedQuickBuyTradeIds()) resolveQuickBuyTerminalToast(id, toasts);
    };
    return [{ eventName: 'BridgeStatusController:stateChange', handler }];
  }, []);
}
