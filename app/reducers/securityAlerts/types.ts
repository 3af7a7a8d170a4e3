import type { SecurityAlertResponse } from '@nembra/transaction-controller';

export type SecurityAlertsState = {
  /** By the id of the request, of its transaction or of its screening. */
  alerts: Record<string, SecurityAlertResponse>;
};
