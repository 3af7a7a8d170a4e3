/*
 * Finds the token transfer nested in a withdrawal and decodes its call data into a recipient and
 * an amount.
 */
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { decodeTransferData, TRANSFER_FUNCTION_SIGNATURE } from '~/util/transactions';
import { nestedTxWithType } from './transactions';

type Payment = { recipient: string; units: bigint };

/** The amount of kUSD that a withdrawal pays, and its recipient. */
export function readWithdrawnPayment(transaction: TransactionMeta): Payment | undefined {
  const { data } = nestedTxWithType(transaction, TransactionType.tokenMethodTransfer) ?? {};
  // A missing nested transfer ends here too, as `data` is then undefined. Only the comparison uses
  // lower case.
  if (!data?.toLowerCase().startsWith(TRANSFER_FUNCTION_SIGNATURE)) return undefined;
  const [recipient, units] = decodeTransferData('transfer', data) ?? [];
  return recipient && units ? { recipient, units: BigInt(units) } : undefined;
}
