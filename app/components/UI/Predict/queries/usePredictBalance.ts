import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { predictBalanceKeys } from './keys';
import { predictBalanceOptions } from './predictQueries';
import { usePredictAddress } from './selectedAccount';
import { usePredictNetworkManagement } from './usePredictNetworkManagement';

/** Whoever has money there would miss it in the home's total until the next start. */
export const ASK_AGAIN_MS = 30_000;

/** The dollars that an account can bet with: the selected one, unless another is named. Absent until they are known. */
export function usePredictBalance({ enabled = true, owner }: { enabled?: boolean; owner?: string } = {}) {
  const queryClient = useQueryClient();
  const { ensurePolygonNetworkExists } = usePredictNetworkManagement();
  const selected = usePredictAddress();
  const address = owner ?? selected;
  useEffect(() => {
    if (!enabled) return;
    ensurePolygonNetworkExists().then(
      (wasAdded) => {
        // The first read came before the network and fails; nothing else would repeat it.
        if (wasAdded) void queryClient.invalidateQueries({ queryKey: predictBalanceKeys.all() });
      },
      () => undefined,
    );
  }, [enabled, ensurePolygonNetworkExists, queryClient]);
  return useQuery({
    ...predictBalanceOptions({ address }),
    enabled: enabled && Boolean(address),
    refetchInterval: ({ state }) => state.status === 'error' && ASK_AGAIN_MS,
  });
}
