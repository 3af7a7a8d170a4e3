import { useAsyncResult } from '~/hooks/useAsyncResult';
import { useSignatureRequest } from '../request/useSignatureRequest';
import { memoizedGetTokenStandardAndDetails } from '../tokens/tokenDetails';
import { getPermit } from './permits';
import { getSignedDeal } from './signedDeals';

/** Whether token data are still loading, so that the signature's amounts are not shown yet. */
export function useAreSignedTokensPending(): boolean {
  const request = useSignatureRequest();
  const tokens = new Set([
    ...(getPermit(request)?.grants.map(({ tokenAddress }) => tokenAddress) ?? []),
    ...(getSignedDeal(request)?.changes.flatMap(({ contractAddress = [] }) => contractAddress) ?? []),
  ]);
  const networkClientId = request?.networkClientId ?? '';
  const { pending } = useAsyncResult(
    () =>
      Promise.all(
        [...tokens].map((tokenAddress) => memoizedGetTokenStandardAndDetails({ tokenAddress, networkClientId })),
      ),
    [request?.id],
  );
  return tokens.size > 0 && pending;
}
