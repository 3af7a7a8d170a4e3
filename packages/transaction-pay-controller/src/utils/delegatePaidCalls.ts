import { isYoungerThan } from '@nembra/controller-host';
import { readAmount } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import type { DelegationTransaction, TransactionPayControllerMessenger } from '../types';
import { accountSupports7702 } from './accounts';
import { rpcRequest } from './rpc';

/** Far less than a delegation can be used for. */
const REUSED_FOR_MS = 10 * 60_000;

type Signed = Map<string, { delegation: DelegationTransaction; time: number }>;

/** It holds signatures, so it stays here, and goes with the wallet that has signed. */
const signedBy = new WeakMap<TransactionPayControllerMessenger, Signed>();

/**
 * One call that anybody can make, and that makes those of the paid transaction as its sender: these, once. Quotes are
 * asked for again and again, and each provider that got a signature of its own could use it: so all get the same one.
 */
export async function delegatePaidCalls({
  messenger,
  transaction,
}: {
  messenger: TransactionPayControllerMessenger;
  transaction: TransactionMeta;
}): Promise<DelegationTransaction> {
  const { chainId, id, nestedTransactions, txParams } = transaction;
  // Quotes are asked for while the user still types: no device may ask them to sign.
  if (!accountSupports7702(messenger, txParams.from)) {
    throw new Error('The account cannot delegate the transaction to a provider');
  }
  const signed: Signed = signedBy.get(messenger) ?? new Map();
  signedBy.set(messenger, signed);
  for (const [key, { time }] of signed) if (!isYoungerThan(REUSED_FOR_MS, time)) signed.delete(key);
  const { data, from, to, value } = txParams;
  const key = JSON.stringify([id, chainId, nestedTransactions, data, from, to, value]);
  const known = signed.get(key);
  if (known && (await isUsable(known.delegation, transaction, messenger))) return known.delegation;
  const delegation = await messenger.call('TransactionPayController:getDelegationTransaction', { transaction });
  signed.set(key, { delegation, time: Date.now() });
  return delegation;
}

/** One that upgrades the account holds only until the account's next transaction. */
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
