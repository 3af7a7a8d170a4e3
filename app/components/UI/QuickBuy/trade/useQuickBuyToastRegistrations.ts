import { useEffect, useMemo } from 'react';
import type { ToastRef } from '~/component-library/components/Toast';
import type { ToastRegistration } from '~/components/UI/ControllerEventToastBridge';
import { registerNotificationSkipPredicate } from '~/core/NotificationManager';
import { resolveQuickBuyTerminalToast } from './resolveQuickBuyTerminalToast';
import { getTrackedQuickBuyTradeIds, isQuickBuyTransaction } from './tradeRegistry';

/** Reports the results of quick buys, and suppresses the usual notifications for them. */
export function useQuickBuyToastRegistrations(): readonly ToastRegistration[] {
  useEffect(() => registerNotificationSkipPredicate(isQuickBuyTransaction), []);
  return useMemo(() => {
    const handler = (_payload: unknown, toasts: ToastRef) => {
      for (const id of getTrackedQuickBuyTradeIds()) resolveQuickBuyTerminalToast(id, toasts);
    };
    return [{ eventName: 'BridgeStatusController:stateChange', handler }];
  }, []);
}
