/*
 * Makes sure that a payment is waiting, then navigates to the list of payment methods with its
 * transaction id. A lock taken at the start blocks further presses, and one shared timer releases
 * it: late as a safeguard, at once after a failure, or after a short delay once navigation has
 * begun.
 */
import { ToastSeverity, toast } from '@nembra/design-system';
import {
  PAYMENT_SELECTOR_NAVIGATION_SAFETY_UNLOCK_MS,
  PAYMENT_SELECTOR_NAVIGATION_UNLOCK_DELAY_MS,
} from '@nembra/predict-controller';
import { useEffect, useRef, useState } from 'react';
import { EngineService } from '~/core/EngineService';
import { useIsMounted } from '~/hooks/useIsMounted';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { isPaymentWaiting } from './pendingPayments';
import { usePredictActiveOrder } from './usePredictActiveOrder';
import { usePredictTrading } from './usePredictTrading';

/**
 * Opens the list of payment methods. Meanwhile the sheet's button is disabled, since it is where the rows of the list
 * appear.
 */
export function usePaymentSelector() {
  const { activeOrder } = usePredictActiveOrder();
  const { initPayWithAnyToken } = usePredictTrading();
  const [isLocked, setLocked] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const isMounted = useIsMounted();
  useEffect(() => () => clearTimeout(timer.current), []);

  // Replaces the running timer, so only the latest call decides when the lock ends.
  const unlockAfter = (delayMs: number) => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setLocked(false), delayMs);
  };
  async function open(): Promise<void> {
    if (isLocked) return;
    setLocked(true);
    // Set before the await, so the lock also ends if the preparation hangs or throws.
    unlockAfter(PAYMENT_SELECTOR_NAVIGATION_SAFETY_UNLOCK_MS);
    let transactionId = activeOrder?.transactionId;
    // A payment that is still waiting is reused. Otherwise the id must come from the result,
    // because activeOrder is the value from the render in which open was created.
    if (!isPaymentWaiting(transactionId)) {
      const result = await initPayWithAnyToken();
      // The sheet was closed in the meantime, which also cancelled its payment.
      if (!isMounted.current) return;
      if (!result.success) {
        toast({ title: strings('predict.order.payment_not_ready'), severity: ToastSeverity.Danger });
        // Also cancels the safety timer, so the user can try again right away.
        unlockAfter(0);
        return;
      }
      transactionId = result.response.transactionId;
    }
    EngineService.flushState();
    NavigationHolder.navigation?.navigate(RouteNames.CONFIRMATION_PAY_WITH_BOTTOM_SHEET, { transactionId });
    unlockAfter(PAYMENT_SELECTOR_NAVIGATION_UNLOCK_DELAY_MS);
  }
  return { open, isLocked };
}
