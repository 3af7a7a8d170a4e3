import type { SecurityAlertResponse, TransactionMeta } from '@nembra/transaction-controller';
import { setSecurityAlertResponse } from '~/actions/securityAlerts';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { isTransactionRequest } from './normalizeRequest';
import type { SecurityAlertRequest } from './types';

type Delivery = { updateControllerState?: boolean; securityAlertId?: string };

/** Stores a result where the confirmation reads it: in the store and, if it is final, in the transaction. */
export function dispatchSecurityAlertResponse(
  request: SecurityAlertRequest,
  response: SecurityAlertResponse,
  transactionId?: string,
  { updateControllerState, securityAlertId }: Delivery = {},
): void {
  const key = transactionId ?? securityAlertId;
  if (!key) return;
  ReduxService.store.dispatch(setSecurityAlertResponse(key, response));
  if (!updateControllerState || !isTransactionRequest(request) || !EngineHolder.isRunning) return;
  if (transactionId) updateSecurityResultForTransaction(transactionId, response);
  else updateSecurityResultByAlertId(key, response);
}

function updateSecurityResultForTransaction(transactionId: string, response: SecurityAlertResponse): void {
  const { TransactionController } = EngineHolder.context;
  // The user may have refused the transaction before the service answered.
  if (!TransactionController.state.transactions.some(({ id }) => id === transactionId)) return;
  TransactionController.updateSecurityAlertResponse(transactionId, response);
}

/** Applies a verdict that arrives before its transaction was added, as soon as it is. */
function updateSecurityResultByAlertId(securityAlertId: string, response: SecurityAlertResponse): void {
  const isScreened = ({ securityAlertResponse }: TransactionMeta) =>
    securityAlertResponse?.securityAlertId === securityAlertId;
  const attach = ({ id }: TransactionMeta) => updateSecurityResultForTransaction(id, { ...response, securityAlertId });
  const transaction = EngineHolder.context.TransactionController.state.transactions.find(isScreened);
  if (transaction) attach(transaction);
  else {
    EngineHolder.controllerMessenger.subscribeOnceIf(
      'TransactionController:unapprovedTransactionAdded',
      attach,
      isScreened,
    );
  }
}
