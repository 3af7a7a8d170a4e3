import { createModuleLogger } from '@nembra/controller-host';
import type { NestedTransaction, TransactionMeta } from '@nembra/transaction-controller';
import type { TransactionPayControllerMessenger, TransactionPayQuoteRequest } from '../types';
import { projectLogger } from '../utils/log';
import { reuseSigned } from '../utils/reuseSigned';
import { getPrependedCalls } from './getPrependedCalls';

const log = createModuleLogger(projectLogger, 'funding-calls');

/** The calls that must run before a provider's calls to fund the account. The amount is in whole tokens. */
export async function getFundingCalls(
  amount: string,
  request: TransactionPayQuoteRequest,
  transaction: TransactionMeta,
  messenger: TransactionPayControllerMessenger,
): Promise<(NestedTransaction & Required<Pick<NestedTransaction, 'data' | 'to'>>)[]> {
  // A withdrawal pays into the payment override, not out of it.
  if (!request.paymentOverride || request.isPostQuote) return getPrependedCalls(request, transaction, messenger);
  const transactionData = messenger.call('TransactionPayController:getState').transactionData[transaction.id];
  if (!transactionData) throw new Error('The payment is not known any more');
  // The user may have chosen another payer since then: the money must be in the account that the provider takes it
  // from.
  const question = { amount, transaction, transactionData: { ...transactionData, accountOverride: request.from } };
  const { authorizationList, calls } = await reuseSigned({
    messenger,
    key: [request.paymentOverride, request.from, transaction.id, amount],
    sign: () => messenger.call('TransactionPayController:getPaymentOverrideData', question),
    isUsable: (known) => !known.authorizationList?.length,
  });
  // The payment cannot carry the EIP-7702 authorization of another account.
  if (authorizationList?.length) throw new Error('The source of the payment cannot be called by others yet');
  if (calls.length === 0) throw new Error('The source of the payment gives nothing');
  log('Prepending payment override calls', { count: calls.length });
  return calls;
}
