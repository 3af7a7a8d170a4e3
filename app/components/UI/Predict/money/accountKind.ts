import type { PredictAccountState } from '@nembra/predict-controller';
import { isSameAddress } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { reactQueryService } from '~/core/ReactQueryService';

export const accountStateQuery = (address: string | undefined) => ({
  queryKey: ['predict', 'accountState', address?.toLowerCase()],
  queryFn: () => EngineHolder.context.PredictController.getAccountState(),
  // A confirmation that reads it may stay open for long.
  gcTime: Number.POSITIVE_INFINITY,
});

/** Whether the relayer sends what moves money of this owner's trading wallet, as far as that has been read. */
export function hasRelayedWallet(owner: string): boolean {
  const states = reactQueryService.queryClient.getQueriesData<PredictAccountState>({
    queryKey: ['predict', 'accountState'],
  });
  return states.some(
    ([[, , address], state]) => isSameAddress(String(address), owner) && state?.walletType === 'deposit-wallet',
  );
}
