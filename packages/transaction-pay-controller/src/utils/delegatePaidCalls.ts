import type { TransactionMeta } from '@nembra/transaction-controller';
import type { DelegationTransaction, TransactionPayControllerMessenger } from '../types';
import { accountSupports7702 } from './accounts';

/** One call that anybody can make, and that makes those of the paid transaction as its sender: these, once. */
export async function delegatePaidCalls({
  messenger,
  transaction,
}: {
  messenger: TransactionPayControllerMessenger;
  transaction: TransactionMeta;
}): Promise<DelegationTransaction> {
  // Quotes are asked for while the user still types: no device may ask them to sign.
  if (!accountSupports7702(messenger, transaction.txParams.from)) {
    throw new Error('The account cannot delegate the transaction to a provider');
  }
  return messenger.call('TransactionPayController:getDelegationTransaction', { transaction });
}
