import { useEffect, useRef } from 'react';
import { PostTradeStatus } from '~/selectors/tradeStatus';
import { ImpactMoment, playErrorNotification, playImpact, playSuccessNotification } from '~/util/haptics';
import { useSwapHaptics } from '../useSwapHaptics';
import type { PostTradeParams } from './types';

/** Vibrates once at each step of a trade. */
export function usePostTradeHaptics(
  status: PostTradeStatus,
  { transactionMetaId, transactionHash }: PostTradeParams,
): void {
  const isOn = useSwapHaptics();
  const hasLeft = Boolean(transactionMetaId ?? transactionHash);
  const last = useRef<PostTradeStatus>(undefined);
  useEffect(() => {
    if (!isOn || last.current === status || (status === PostTradeStatus.InProgress && !hasLeft)) return;
    last.current = status;
    if (status === PostTradeStatus.InProgress) void playImpact(ImpactMoment.PrimaryCTA);
    else void (status === PostTradeStatus.Success ? playSuccessNotification() : playErrorNotification());
  }, [isOn, status, hasLeft]);
}
