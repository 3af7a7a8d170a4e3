import { readAmount } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import type { DelegationTransaction, TransactionPayControllerMessenger } from '../types';
import { accountSupports7702 } from './accounts';
import { reuseSigned } from './reuseSigned';
import { rpcRequest } from './rpc';

/**
 * Delegates the paid transaction's calls: any account can run them in the sender's name, but only these and only once.
 */
export async function delegatePaidCalls({
  messenger,
  transaction,
}: {
  messenger: TransactionPayControllerMessenger;
  transaction: TransactionMeta;
}): Promise<DelegationTransaction> {
  const { chainId, id, nestedTransactions, txParams } = transaction;
  // Quotes are fetched while the user still types, so no hardware device may be asked to sign.
  if (!accountSupports7702(messenger, txParams.from)) {
    throw new Error('The account cannot delegate the transaction to a provider');
  }
  const { data, from, to, value } = txParams;
  return reuseSigned({
    messenger,
    key: [id, chainId, nestedTransactions, data, from, to, value],
    sign: () => messenger.call('TransactionPayController:getDelegationTransaction', { transaction }),
    isUsable: (delegation) => isUsable(delegation, transaction, messenger),
  });
}

/** A delegation that also upgrades the account becomes invalid with the account's next transaction. */
async function isUsable(
  { authorizationList: [authorization] = [] }: DelegationTransaction,
  { chainId, txParams: { from } }: TransactionMeta,
  messenger: TransactionPayControllerMessenger,
): Promise<boolean> {
  if (!authorization) return true;
  const params = [from, 'pending'];
  const nonce = await rpcRequest({ messenger, chainId, method: 'eth_getTransactionCount', params });
  return readAmount(nonce) === BigInt(authorization.nonce);
}
