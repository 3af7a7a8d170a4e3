import { isHash, VornRedemptionStatus } from '@nembra/vorn-protocol';
import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import type { VornWorkflowsInUse } from './useVornWorkflows';

type ClearPaidOut = {
  workflows: VornWorkflowsInUse;
  isEnabled: boolean;
  text: string;
  onCleared(netUsdt: string): void;
};

/**
 * Clears a redemption once it is paid out, to make way for the next one. An amount that the user has typed meanwhile
 * stays.
 */
export function useClearPaidOut({ workflows, isEnabled, text, onCleared }: ClearPaidOut): void {
  const { redemption, action, workflowContextKey, clearSettlement } = workflows;
  const lastCleared = useRef<string>(undefined);
  const latest = useRef({ isMounted: true, text, workflowContextKey });
  latest.current = { ...latest.current, text, workflowContextKey };
  useEffect(() => {
    latest.current.isMounted = true;
    return () => {
      latest.current.isMounted = false;
    };
  }, []);

  const { id, status, payoutTxHash, netUsdt = '0' } = redemption ?? {};
  const isPaidOut = status === VornRedemptionStatus.PayoutConfirmed || status === VornRedemptionStatus.Completed;
  // On an unfocused tab, clearing would remove the redemption before the user has seen that the USDT arrived.
  const isFocused = useIsFocused();
  const isReady = isEnabled && isFocused && action === undefined && isPaidOut;
  useEffect(() => {
    if (!isReady || !id || !isHash(payoutTxHash)) return;
    const key = `${workflowContextKey}:${id}:${payoutTxHash.toLowerCase()}`;
    if (lastCleared.current === key) return;
    lastCleared.current = key;
    const before = latest.current;
    clearSettlement('redemption', { id, payoutTxHash }).then(
      (isCleared) => {
        const now = latest.current;
        const isSame = now.text === before.text && now.workflowContextKey === before.workflowContextKey;
        if (isCleared && now.isMounted && isSame) onCleared(netUsdt);
      },
      () => undefined,
    );
  }, [isReady, id, payoutTxHash, netUsdt, workflowContextKey, clearSettlement, onCleared]);
}
