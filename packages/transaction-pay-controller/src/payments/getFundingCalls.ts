import { createModuleLogger } from '@nembra/controller-host';
import type { NestedTransaction, TransactionMeta } from '@nembra/transaction-controller';
import type { TransactionPayControllerMessenger, TransactionPayQuoteRequest } from '../types';
import { projectLogger } from '../utils/log';
import { reuseSigned } from '../utils/reuseSigned';
import { getPrependedCalls } from './getPrependedCalls';

const log = createModuleLogger(projectLogger, 'funding-calls');

/** What has to run before a provider's calls, so that the account has the money for them. The amount is in whole tokens. */
export async function getFundingCalls(
  amount: string,
  request: TransactionPayQuoteRequest,
  transaction: TransactionMeta,
  messenger: TransactionPayControllerMessenger,
): Promise<(NestedTransaction & Required<Pick<NestedTransaction, 'data' | 'to'>>)[]> {
  // What a withdrawal delivers goes to the special source, and does not come from it.
  if (!request.paymentOverride || request.isPostQuote) return getPrependedCalls(request, transaction, messenger);
  const transactionData = messenger.call('TransactionPayController:getState').transactionData[transaction.id];
  if (!transactionData) throw new Error('The payment is not known any more');
  // The user may have chosen another payer since: the money has to be where the provider takes it.
  const question = { amount, transaction, transactionData: { ...transactionData, accountOverride: request.from } };
  const { authorizationList, calls } = await reuseSigned({
    messenger,
    key: [request.paymentOverride, request.from, transaction.id, amount],
    sign: () => messenger.call('TransactionPayController:getPaymentOverrideData', question),
    isUsable: (known) => !known.authorizationList?.length,
  });
  // The payment itself has no room for an upgrade of somebody else.
  if (authorizationList?.length) throw new Error('The source of the payment cannot be called by others yet');
  if (calls.length === 0) throw new Error('The source of the payment gives nothing');
  log('Prepending payment override calls', { count: calls.length });
  return calls;
}
