import type { Hex } from '@nembra/primitives';
import type { VornPublicConfig } from '@nembra/vorn-protocol';
import { useIsFocused } from '@react-navigation/native';
import { useCallback, useEffect, useMemo, useSyncExternalStore } from 'react';
import { getVornWorkflows } from '~/core/VornWorkflows';
import { subscribeToVornSessions } from '~/util/vorn';

type Subject = { config: VornPublicConfig; wallet: Hex; isConnected: boolean };

/** The wallet's orders, releases, claims and redemptions, refreshed whenever the screen gets focus. */
export function useVornWorkflows({ config, wallet, isConnected }: Subject) {
  const workflows = useMemo(() => getVornWorkflows(config, wallet), [config, wallet]);
  const subscribe = useCallback((listener: () => void) => workflows.subscribe(listener), [workflows]);
  const state = useSyncExternalStore(subscribe, () => workflows.state);
  const isFocused = useIsFocused();
  const isShown = isFocused && isConnected;

  useEffect(() => {
    if (!isShown) return;
    workflows.lookAgain();
    return subscribeToVornSessions(workflows.lookAgain);
  }, [workflows, isShown]);

  return useMemo(() => {
    const { context, refresh, quoteOrder, payOrder, resumeOrder, cancelOrder, clearSettlement } = workflows;
    const { releasePosition, quoteClaim, confirmClaim, quoteRedemption, payRedemption } = workflows;
    const orders = { quoteOrder, payOrder, resumeOrder, cancelOrder, clearSettlement };
    const payouts = { releasePosition, quoteClaim, confirmClaim, quoteRedemption, payRedemption };
    return { ...state, workflowContextKey: context.contextKey, refresh, ...orders, ...payouts };
  }, [workflows, state]);
}

export type VornWorkflowsInUse = ReturnType<typeof useVornWorkflows>;
