import { EngineHolder } from '~/core/Engine/holder';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { useERC20TokenBalance } from '../tokens/useERC20TokenBalance';

export function useTokenBalance(
  tokenAddress: string,
  userAddress: string | undefined,
  networkClientId: string,
): [balance: string | null, loading: boolean, error: boolean] {
  // Sites suggest a token just after sending some, and the last seen block may be older than that.
  const { pending } = useAsyncResult(async () => {
    const { blockTracker } = EngineHolder.context.NetworkController.getNetworkClientById(networkClientId);
    await blockTracker.checkForLatestBlock();
  }, [networkClientId]);
  const { tokenBalance, loading, error } = useERC20TokenBalance(
    pending ? undefined : tokenAddress,
    userAddress,
    networkClientId,
  );
  return [tokenBalance, pending || loading, error];
}
