import { useState } from 'react';
import { ResultType } from '~/constants/securityAlerts';
import { useSecurityAlertResponse } from './alerts/security/useSecurityAlertResponse';
import { useFeeCalculations } from './fees/useFeeCalculations';
import { useTransactionMetadataRequest } from './request/useTransactionMetadataRequest';
import { HOLD_MS, useHold } from './useHold';

/** The button that led here, or on through the request, stood where Confirm stands now. */
const DOUBLE_TAP_MS = 500;

/** The market moves a fee a little all the time; so much more is another decision. */
const NOTABLE_FEE_PERCENT = 120n;

const QUIET_VERDICTS: readonly unknown[] = [undefined, ResultType.RequestInProgress, ResultType.Benign];

/** Keeps Confirm off while the request is new, and whenever it has just become another than the user has read. */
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
