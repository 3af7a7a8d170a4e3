import type { SecurityAlertResponse } from '@nembra/transaction-controller';
import type { RootState } from '~/store/types';

export function selectSecurityAlertResponse(
  state: RootState,
  id: string | undefined,
): SecurityAlertResponse | undefined {
  const { alerts } = state.securityAlerts;
  // A page chooses the ids of its requests, "constructor" too.
  return id !== undefined && Object.hasOwn(alerts, id) ? alerts[id] : undefined;
}
export { selectSecurityAlertResponse as selectSecurityAlertResponseByConfirmationId };
