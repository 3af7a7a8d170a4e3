import type { ExitRequest } from '@nembra/earn-controller';
import { useState } from 'react';
import { requestConfirmation } from '~/screens/Confirmations';
import { AppLogger } from '~/util/logger';
import { useStakeContext } from './StakeContext';

/** Takes what has left the pool. The confirmation opens at once, so that a second press claims nothing. */
export function useClaim(account: string | undefined) {
  const { createPooledStakingClaim } = useStakeContext();
  const [isClaiming, setIsClaiming] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);
  const claim = async (requests: readonly ExitRequest[]) => {
    if (!account) return;
    setIsClaiming(true);
    setHasFailed(false);
    try {
      await requestConfirmation(() => createPooledStakingClaim(account, requests));
    } catch (error) {
      AppLogger.error(error, 'The claim of staked coins could not be made');
      setHasFailed(true);
    } finally {
      setIsClaiming(false);
    }
  };
  return { claim, isClaiming, hasFailed };
}
