import type { ExitRequest } from '@nembra/earn-controller';
import { useStakeRequest } from '../confirm/useStakeRequest';
import { useStakeContext } from './StakeContext';

/** Claims the ether that has left the pool. */
export function useClaim(account: string | undefined) {
  const { createPooledStakingClaim } = useStakeContext();
  const { request, isRequesting, hasFailed } = useStakeRequest();
  const claim = (requests: readonly ExitRequest[]) => {
    if (account) void request(() => createPooledStakingClaim(account, requests));
  };
  return { claim, isClaiming: isRequesting, hasFailed };
}
