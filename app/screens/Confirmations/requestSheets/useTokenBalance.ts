import { useERC20TokenBalance } from '../tokens/useERC20TokenBalance';

export function useTokenBalance(
  tokenAddress: string,
  userAddress: string | undefined,
  networkClientId: string,
): [balance: string | null, loading: boolean, error: boolean] {
  const { tokenBalance, loading, error } = useERC20TokenBalance(tokenAddress, userAddress, networkClientId);
  return [tokenBalance, loading, error];
}
