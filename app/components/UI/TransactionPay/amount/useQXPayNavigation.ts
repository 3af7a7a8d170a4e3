import { useCallback, useEffect } from 'react';
import { useBackButton } from '~/hooks/useBackButton';
import { useConfirmationContext } from '~/screens/Confirmations';
import { CustomAmountStage } from './CustomAmountStage';

/** After the amount step, Back returns to the amount in place of leaving the request. */
export function useQXPayNavigation(
  stage: CustomAmountStage,
  setStage: (stage: CustomAmountStage) => void,
  isDisabled = false,
): void {
  const { qxPayRequestInProgressNavHandler: handler } = useConfirmationContext();
  const leadsToAmount = stage !== CustomAmountStage.AmountInput && !isDisabled;

  useEffect(() => {
    handler.current = leadsToAmount && (() => setStage(CustomAmountStage.AmountInput));
    return () => {
      handler.current = false;
    };
  }, [handler, leadsToAmount, setStage]);

  const goBack = useCallback(() => {
    if (!handler.current) return false;
    handler.current();
    return true;
  }, [handler]);
  useBackButton(leadsToAmount ? goBack : undefined);
}
