import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { predictBalanceKeys } from './keys';
import { predictBalanceOptions } from './predictQueries';
import { usePredictAddress } from './selectedAccount';
import { usePredictNetworkManagement } from './usePredictNetworkManagement';

/** Retries a failed request: otherwise the balance would be missing from the wallet's total until the app restarts. */
export const ASK_AGAIN_MS = 30_000;

/** The dollars that an account can bet with; by default the selected account. Undefined until they are known. */
export function usePredictBalance({ enabled = true, owner }: { enabled?: boolean; owner?: string } = {}) {
  const queryClient = useQueryClient();
  const { ensurePolygonNetworkExists } = usePredictNetworkManagement();
  const selected = usePredictAddress();
  const address = owner ?? selected;
  useEffect(() => {
    if (!enabled) return;
    ensurePolygonNetworkExists().then(
      (wasAdded) => {
        // The first request failed because the network was missing, and would not be repeated.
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
