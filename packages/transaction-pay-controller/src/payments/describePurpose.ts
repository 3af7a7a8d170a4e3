import type { TransactionMeta } from '@nembra/transaction-controller';
import type { TransactionPayControllerMessenger, TransactionPayQuote } from '../types';
import { getEffectiveTransactionType, getSingleCall, readTokenTransfer } from '../utils/paidCalls';

/**
 * What the user was asked to pay for: its kind, the receiver, and the tokens with their amounts. Another phone that
 * asks the same describes it in the same words, so they contain nothing that depends on a quote or a price.
 */
export function describePurpose(
  { request }: TransactionPayQuote,
  transaction: TransactionMeta,
  messenger: TransactionPayControllerMessenger,
): string {
  const { transactionData } = messenger.call('TransactionPayController:getState');
  const { tokens = [] } = transactionData[transaction.id] ?? {};
  const call = getSingleCall(transaction);
  return [
    getEffectiveTransactionType(transaction) ?? '',
    readTokenTransfer(call)?.recipient ?? call.to ?? '',
    request.targetChainId,
    request.targetTokenAddress,
    ...tokens.flatMap(({ address, amountRaw, chainId }) => [chainId, address, amountRaw]),
  ].join();
}
