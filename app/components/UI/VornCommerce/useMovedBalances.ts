import { useEffect } from 'react';
import { useVornBalances, type VornPageContext } from '~/components/UI/VornProgramme';
import type { VornWorkflowsInUse } from './useVornWorkflows';

/** The wallet's balances, refreshed after each step that has moved tokens. */
export function useMovedBalances(
  { config, wallet, isConnected }: VornPageContext,
  { order, release, claim, redemption }: VornWorkflowsInUse,
) {
  const { data, refetch } = useVornBalances(config, wallet, { enabled: isConnected });
  const records = [order, release, claim, redemption].map((record) => [record?.id, record?.status]);
  const steps = JSON.stringify([...records, order?.paymentStatus]);
  useEffect(() => {
    if (isConnected && steps) refetch();
  }, [steps, isConnected, refetch]);
  return data;
}
