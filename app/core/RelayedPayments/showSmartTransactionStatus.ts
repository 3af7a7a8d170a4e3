import { ApprovalTypes, type Json, ORIGIN_NEMBRA, providerErrors } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { isDappOrigin } from '~/util/origins';
import type { PublishHooksMessenger } from './types';

type Request = { controllerMessenger: PublishHooksMessenger; transactionMeta: TransactionMeta };

/**
 * Opens the status of a payment that a site has requested. Any other request replaces it, and closing it does not
 * affect the payment.
 */
export function showSmartTransactionStatus(
  { controllerMessenger: messenger, transactionMeta }: Request,
  uuid: string,
): void {
  const { id: transactionId, chainId, origin = ORIGIN_NEMBRA } = transactionMeta;
  if (!isDappOrigin(origin)) return;
  const id = `smart-transaction-${uuid}`;
  const isAlone = () =>
    Object.keys(messenger.call('ApprovalController:getState').pendingApprovals).every((other) => other === id);
  if (!isAlone()) return;

  const requestState: Record<string, Json> = { uuid, chainId, transactionId, creationTime: Date.now() };
  const giveWay = () => {
    const isOpen = messenger.call('ApprovalController:hasRequest', { id });
    if (isOpen && !isAlone())
      messenger.call('ApprovalController:rejectRequest', id, providerErrors.userRejectedRequest());
  };
  const request = { id, origin, type: ApprovalTypes.SMART_TRANSACTION_STATUS, requestState };
  messenger.subscribe('ApprovalController:stateChange', giveWay);
  messenger
    .call('ApprovalController:addRequest', request, true)
    .catch(() => undefined)
    .finally(() => messenger.unsubscribe('ApprovalController:stateChange', giveWay));
}
