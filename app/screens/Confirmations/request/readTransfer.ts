import type { Hex } from '@nembra/primitives';
import {
  isPayment,
  parseStandardTokenTransactionData,
  type TransactionMeta,
  TransactionType,
} from '@nembra/transaction-controller';

export type Transfer = {
  /** Whose it is. A token may be taken from another address than that of the signer. */
  owner: Hex;
  recipient: Hex;
  /** Absent for the network's coin. */
  tokenAddress?: Hex;
  /** In the smallest unit. In a `transferFrom` of a collectible, this is its id. */
  amount: bigint;
  tokenId?: bigint;
};

type Arguments = { _from?: Hex; _to?: Hex; _value?: bigint; _tokenId?: bigint; _id?: bigint };

/** What a transfer moves, read from what will be signed. Nothing for any other transaction. */
export function readTransfer(
  transaction: Pick<TransactionMeta, 'type' | 'txParams'> | undefined,
): Transfer | undefined {
  if (!transaction || !isPayment(transaction.type)) return undefined;
  const { from, to, value, data, authorizationList } = transaction.txParams;
  // Whoever also hands the account to a contract does more than a transfer.
  if (!to || authorizationList?.length) return undefined;
  if (transaction.type === TransactionType.simpleSend) {
    // An upgraded account runs the data that it is sent, like any contract.
    return data && data !== '0x' ? undefined : { owner: from, recipient: to, amount: BigInt(value ?? 0) };
  }
  const { _from, _to, _value, _tokenId, _id }: Arguments = parseStandardTokenTransactionData(data)?.args ?? {};
  const amount = _tokenId === undefined ? _value : 1n;
  if (!_to || amount === undefined) return undefined;
  return { owner: _from ?? from, recipient: _to, tokenAddress: to, amount, tokenId: _tokenId ?? _id };
}
