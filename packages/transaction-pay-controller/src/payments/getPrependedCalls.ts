import { type Hex, isSameHex } from '@nembra/primitives';
import type { NestedTransaction, TransactionMeta } from '@nembra/transaction-controller';
import type { TransactionPayControllerMessenger, TransactionPayQuoteRequest } from '../types';
import { delegatePaidCalls } from '../utils/delegatePaidCalls';

/**
 * The calls that run before the provider's calls when the paid transaction delivers the money: the transaction itself.
 * If another account pays the provider, they are one delegated call, which any account can send for the transaction's
 * sender.
 */
export async function getPrependedCalls(
  { from, isPostQuote, skipProcessTransactions }: TransactionPayQuoteRequest,
  transaction: TransactionMeta,
  messenger: TransactionPayControllerMessenger,
): Promise<(NestedTransaction & { data: Hex; to: Hex })[]> {
  const { nestedTransactions = [], txParams, type } = transaction;
  // Otherwise the transaction runs on the target chain, after the money has arrived.
  if (!isPostQuote || skipProcessTransactions === false || !txParams.to) return [];
  if (!isSameHex(from, txParams.from)) {
    const { data, to, value } = await delegatePaidCalls({ messenger, transaction });
    return [{ data, to, value, type }];
  }
  const calls = nestedTransactions.length > 0 ? nestedTransactions : [{ ...txParams, type }];
  return calls.map(({ data = '0x', to, type: ofCall, value }) => ({
    data,
    to: to as Hex,
    value,
    type: ofCall ?? type,
  }));
}
