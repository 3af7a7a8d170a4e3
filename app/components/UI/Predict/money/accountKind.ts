import type { PredictAccountState } from '@nembra/predict-controller';
import { isSameAddress } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { reactQueryService } from '~/core/ReactQueryService';

export const accountStateQuery = (address: string | undefined) => ({
  queryKey: ['predict', 'accountState', address?.toLowerCase()],
  queryFn: () => EngineHolder.context.PredictController.getAccountState(),
  // A confirmation that reads this value may stay open for long.
  gcTime: Number.POSITIVE_INFINITY,
});

/**
 * Whether the owner has a deposit wallet, whose transactions the relayer sends. False until the kind of wallet has been
 * read.
 */
export function hasRelayedWallet(owner: string): boolean {
  const states = reactQueryService.queryClient.getQueriesData<PredictAccountState>({
    queryKey: ['predict', 'accountState'],
  });
  return states.some(
    ([[, , address], state]) => isSameAddress(String(address), owner) && state?.walletType === 'deposit-wallet',
  );
}
