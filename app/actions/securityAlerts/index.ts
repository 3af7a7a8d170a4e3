import type { SecurityAlertResponse } from '@nembra/transaction-controller';

export const SET_SECURITY_ALERT_RESPONSE = 'SECURITY_ALERTS/SET_ALERT_RESPONSE';
export const CLEAR_SECURITY_ALERT_RESPONSE = 'SECURITY_ALERTS/CLEAR_ALERT_RESPONSE';

export const setSecurityAlertResponse = (id: string, securityAlertResponse: SecurityAlertResponse) =>
  ({ type: SET_SECURITY_ALERT_RESPONSE, id, securityAlertResponse }) as const;
export const clearSecurityAlertResponse = (id: string) => ({ type: CLEAR_SECURITY_ALERT_RESPONSE, id }) as const;
