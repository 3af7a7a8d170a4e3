import { useAsyncResult } from '~/hooks/useAsyncResult';
import { readContract } from './readContract';

/** The balance in the token's smallest unit, as decimal text. That of an earlier token or account is never shown. */
export function useERC20TokenBalance(
  tokenAddress: string | undefined,
  userAddress: string | undefined,
  networkClientId: string,
): { tokenBalance: string | null; loading: boolean; error: boolean } {
  const { value, pending, error } = useAsyncResult(async () => {
    if (!tokenAddress || !userAddress) return undefined;
    return readContract({ address: tokenAddress, networkClientId }, 'balanceOf', userAddress);
  }, [tokenAddress, userAddress, networkClientId]);
  return { tokenBalance: value?.toString() ?? null, loading: pending, error: Boolean(error) };
}
