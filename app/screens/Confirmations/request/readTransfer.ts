import { areAddressesEqual, type Hex } from '@nembra/primitives';
import {
  isPayment,
  parseStandardTokenTransactionData,
  type TransactionMeta,
  TransactionType,
} from '@nembra/transaction-controller';

export type Transfer = {
  recipient: Hex;
  /** Undefined for the native coin. */
  tokenAddress?: Hex;
  /** In the smallest unit. For a collectible's `transferFrom`, this is its id. */
  amount: bigint;
  tokenId?: bigint;
};

type Arguments = { _from?: Hex; _to?: Hex; _value?: bigint; _tokenId?: bigint; _id?: bigint };

/**
 * Reads the sender's own payment from the data to be signed. Undefined for any other transaction, also for one that
 * collects tokens which their owner has allowed the sender to take.
 */
export function readTransfer(
  transaction: Pick<TransactionMeta, 'type' | 'txParams'> | undefined,
): Transfer | undefined {
  if (!transaction || !isPayment(transaction.type)) return undefined;
  const { from, to, value, data, authorizationList } = transaction.txParams;
  // With an authorization the transaction is more than a transfer: it hands the account to a contract.
  if (!to || authorizationList?.length) return undefined;
  if (transaction.type === TransactionType.simpleSend) {
    // An upgraded account is a contract, and runs the data sent to it.
    return data && data !== '0x' ? undefined : { recipient: to, amount: BigInt(value ?? 0) };
  }
  const { _from = from, _to, _value, _tokenId, _id }: Arguments = parseStandardTokenTransactionData(data)?.args ?? {};
  const amount = _tokenId === undefined ? _value : 1n;
  if (!_to || amount === undefined || !areAddressesEqual(_from, from)) return undefined;
  return { recipient: _to, tokenAddress: to, amount, tokenId: _tokenId ?? _id };
}
