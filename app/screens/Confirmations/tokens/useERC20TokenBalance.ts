import { skipToken, useQuery } from '@tanstack/react-query';
import { Engine } from '~/core/Engine';

const REFRESH_MS = 10_000;

/**
 * The balance in the token's smallest unit, as decimal text. It is read again and again while the component is mounted:
 * the missing tokens may arrive while the user looks at the request.
 */
export function useERC20TokenBalance(
  tokenAddress: string | undefined,
  userAddress: string | undefined,
  networkClientId: string,
): { tokenBalance: string | null; loading: boolean; error: boolean } {
  const { data, isLoading, isLoadingError } = useQuery({
    queryKey: ['tokenBalance', networkClientId, tokenAddress?.toLowerCase(), userAddress?.toLowerCase()],
    queryFn:
      tokenAddress && userAddress
        ? async () => {
            const { AssetsContractController, NetworkController } = Engine.context;
            // Contracts are read at the last known block, which may be older than the tokens.
            await NetworkController.getNetworkClientById(networkClientId).blockTracker.checkForLatestBlock();
            return String(await AssetsContractController.getERC20BalanceOf(tokenAddress, userAddress, networkClientId));
          }
        : skipToken,
    refetchInterval: REFRESH_MS,
    retry: false,
    gcTime: 0,
  });
  return { tokenBalance: data ?? null, loading: isLoading, error: isLoadingError };
}
