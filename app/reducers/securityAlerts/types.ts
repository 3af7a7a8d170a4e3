import type { SecurityAlertResponse } from '@nembra/transaction-controller';

export type SecurityAlertsState = {
  /** By the id of the request, its transaction or its security check. */
  alerts: Record<string, SecurityAlertResponse>;
};
