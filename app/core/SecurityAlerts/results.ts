/*
 * Provides the results that the wallet itself can give a check: one while it runs, one when it
 * fails.
 */
import type { SecurityAlertResponse } from '@nembra/transaction-controller';
import { Reason, ResultType } from '~/constants/securityAlerts';

export const IN_PROGRESS_RESULT: SecurityAlertResponse = {
  result_type: ResultType.RequestInProgress,
  reason: Reason.requestInProgress,
};

export const FAILED_RESULT: SecurityAlertResponse = { result_type: ResultType.Failed, reason: Reason.failed };
