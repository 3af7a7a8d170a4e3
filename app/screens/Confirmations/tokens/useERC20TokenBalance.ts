import { Engine } from '~/core/Engine';
import { useAsyncResult } from '~/hooks/useAsyncResult';

/** The balance in the token's smallest unit, as decimal text. It never shows that of a previous token or account. */
export function useERC20TokenBalance(
  tokenAddress: string | undefined,
  userAddress: string | undefined,
  networkClientId: string,
): { tokenBalance: string | null; loading: boolean; error: boolean } {
  const { value, pending, error } = useAsyncResult(async () => {
    if (!tokenAddress || !userAddress) return undefined;
    return Engine.context.AssetsContractController.getERC20BalanceOf(tokenAddress, userAddress, networkClientId);
  }, [tokenAddress, userAddress, networkClientId]);
  return { tokenBalance: value?.toString() ?? null, loading: pending, error: Boolean(error) };
}
