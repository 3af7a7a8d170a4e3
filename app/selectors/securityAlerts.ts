/*
 * Looks up the stored security alert response for an id, and exports the same function under a
 * second name for callers that hold a confirmation id.
 */
import type { SecurityAlertResponse } from '@nembra/transaction-controller';
import type { RootState } from '~/store/types';

export function selectSecurityAlertResponse(
  state: RootState,
  id: string | undefined,
): SecurityAlertResponse | undefined {
  const { alerts } = state.securityAlerts;
  return id === undefined ? undefined : alerts[id];
}
export { selectSecurityAlertResponse as selectSecurityAlertResponseByConfirmationId };
