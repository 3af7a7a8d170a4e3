import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { SECOND } from '~/constants/time';
import { FALLBACK_STX_MAX_DEADLINE_SEC } from '~/core/RelayedPayments';
import { getSmartTransactionsFeatureFlagsForChain } from '~/selectors/smartTransactionsController';
import type { RootState } from '~/store/types';

export const FALLBACK_STX_ESTIMATED_DEADLINE_SEC = 45;

type RemainingTime = {
  timeLeftForPendingStxInSec: number;
  stxDeadlineSec: number;
  isStxPastEstimatedDeadline: boolean;
};

/** Counts down to the expected end of the relay's work, then to the end of the longest wait. */
export function useRemainingTime({
  creationTime,
  isStxPending,
  chainId,
}: {
  /** In milliseconds. */
  creationTime: number | undefined;
  isStxPending: boolean;
  chainId: string;
}): RemainingTime {
  const flags = useSelector((state: RootState) => getSmartTransactionsFeatureFlagsForChain(state, chainId));
  const expected = flags.expectedDeadline ?? FALLBACK_STX_ESTIMATED_DEADLINE_SEC;
  const longest = flags.maxDeadline ?? FALLBACK_STX_MAX_DEADLINE_SEC;
  const [isStxPastEstimatedDeadline, setIsPast] = useState(false);
  const [timeLeftForPendingStxInSec, setTimeLeft] = useState(expected);

  useEffect(() => {
    if (!isStxPending || !creationTime) return;
    const tick = () => {
      const elapsed = Math.round((Date.now() - creationTime) / SECOND);
      if (elapsed > longest) {
        setTimeLeft(0);
        clearInterval(timer);
        return;
      }
      const isPast = elapsed > expected;
      if (isPast) setIsPast(true);
      setTimeLeft((isPast ? longest : expected) - elapsed);
    };
    const timer = setInterval(tick, SECOND);
    tick();
    return () => clearInterval(timer);
  }, [creationTime, expected, isStxPending, longest]);

  return {
    timeLeftForPendingStxInSec,
    stxDeadlineSec: isStxPastEstimatedDeadline ? longest : expected,
    isStxPastEstimatedDeadline,
  };
}
