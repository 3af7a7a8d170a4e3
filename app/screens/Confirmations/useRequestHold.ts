import { useState } from 'react';
import { ResultType } from '~/constants/securityAlerts';
import { useSecurityAlertResponse } from './alerts/security/useSecurityAlertResponse';
import { useFeeCalculations } from './fees/useFeeCalculations';
import { useTransactionMetadataRequest } from './request/useTransactionMetadataRequest';
import { HOLD_MS, useHold } from './useHold';

/** The previous button was in the same place as Confirm, so ignore the second tap of a double tap. */
const DOUBLE_TAP_MS = 500;

/** The fee always moves a little with the market; a rise above this needs the user's attention. */
const NOTABLE_FEE_PERCENT = 120n;

const QUIET_VERDICTS: readonly unknown[] = [undefined, ResultType.RequestInProgress, ResultType.Benign];

/** Disables Confirm while the request is new, and for a moment after each important change. */
export function useRequestHold({ isUnexpected, isRead }: { isUnexpected: boolean; isRead: boolean }): boolean {
  const transaction = useTransactionMetadataRequest();
  const verdict = useSecurityAlertResponse().securityAlertResponse?.result_type;
  const { maxFeeWei } = useFeeCalculations(transaction);
  const [seenFeeWei, setSeenFeeWei] = useState(maxFeeWei);
  if (maxFeeWei * 100n > seenFeeWei * NOTABLE_FEE_PERCENT) setSeenFeeWei(maxFeeWei);

  const { to, value, data } = transaction?.txParams ?? {};
  const warning = QUIET_VERDICTS.includes(verdict) ? undefined : verdict;
  return useHold(isUnexpected ? HOLD_MS : DOUBLE_TAP_MS, [to, value, data, seenFeeWei, warning, isRead].join());
}
