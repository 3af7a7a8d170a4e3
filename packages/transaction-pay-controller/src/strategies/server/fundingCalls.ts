/*
 * Chooses where the preparing calls come from: the general prepended calls, or the payment
 * override if the request has one. The override needs the payment's current state, which is looked
 * up by transaction id, and it may answer with an empty list, which is passed on as it is.
 */
import { createModuleLogger } from '@nembra/controller-host';
import type { NestedTransaction, TransactionMeta } from '@nembra/transaction-controller';
import { getPrependedCalls } from '../../payments/getPrependedCalls';
import type { TransactionPayControllerMessenger, TransactionPayQuoteRequest } from '../../types';
import { projectLogger } from '../../utils/log';

const log = createModuleLogger(projectLogger, 'server-submit');

/** What has to run before a provider's calls, so that the account has the money for them. The amount is in whole tokens. */
export async function getFundingCalls(
  amount: string,
  request: TransactionPayQuoteRequest,
  transaction: TransactionMeta,
  messenger: TransactionPayControllerMessenger,
): Promise<(NestedTransaction & Required<Pick<NestedTransaction, 'data' | 'to'>>)[]> {
  // The amount plays no part on this path; only an override is asked for a specific sum.
  if (!request.paymentOverride) return getPrependedCalls(request, transaction, messenger);
  const transactionData = messenger.call('TransactionPayController:getState').transactionData[transaction.id];
  if (!transactionData) throw new Error('The payment is not known any more');
  const override = { amount, transaction, transactionData };
  const { calls } = await messenger.call('TransactionPayController:getPaymentOverrideData', override);
  const message = calls.length > 0 ? 'Prepending payment override calls' : 'No payment override calls to prepend';
  log(message, { count: calls.length });
  return calls;
}
