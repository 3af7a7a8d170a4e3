import { useAsyncResult } from '~/hooks/useAsyncResult';
import { memoizedGetTokenStandardAndDetails, type TokenDetails } from './tokenDetails';

export function useGetTokenStandardAndDetails(
  tokenAddress: string | undefined,
  networkClientId: string,
): { details: TokenDetails & { decimalsNumber?: number }; isPending: boolean } {
  const { value, pending } = useAsyncResult(
    () => memoizedGetTokenStandardAndDetails({ tokenAddress, networkClientId }),
    [tokenAddress, networkClientId],
  );
  return { details: { ...value, decimalsNumber: value?.decimals }, isPending: pending && Boolean(tokenAddress) };
}
