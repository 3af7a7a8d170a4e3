/*
 * Counts presses in refs, so a press causes no render, and sends one dashboard request when the
 * count is full. The answer is not read here.
 */
import { useEffect, useRef } from 'react';
import { useStore } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectRewardsSubscriptionId } from '~/selectors/rewards';
import type { RootState } from '~/store/types';

const PRESSES = 5;
const PAUSE_MS = 3000;

/** Five presses in a row check with the programme whether the member is a VIP. A failure is not shown. */
export function useVipAccessGesture({ isBlocked }: { isBlocked: boolean }): () => void {
  const store = useStore<RootState>();
  const count = useRef(0);
  const hasStarted = useRef(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  return () => {
    const subscriptionId = selectRewardsSubscriptionId(store.getState());
    // Ignored presses neither count nor restart the pause. After a success hasStarted stays true,
    // so this instance sends no second request; a failure allows another try.
    if (!subscriptionId || hasStarted.current || isBlocked) return;
    clearTimeout(timer.current);
    count.current += 1;
    // The pause is measured from the latest press, so five presses 2 seconds apart still count.
    if (count.current < PRESSES) {
      timer.current = setTimeout(() => {
        count.current = 0;
      }, PAUSE_MS);
      return;
    }
    count.current = 0;
    hasStarted.current = true;
    EngineHolder.controllerMessenger.call('RewardsController:getVIPDashboard', subscriptionId).catch(() => {
      hasStarted.current = false;
    });
  };
}
