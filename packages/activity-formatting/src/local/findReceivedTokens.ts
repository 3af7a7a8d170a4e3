import { isSameHex } from '@nembra/primitives';
import type { TransactionReceipt } from '@nembra/transaction-controller';
import { tokenTransferLogTopicHash } from '../constants';
import { readWholeNumber } from '../values';

/** What a receipt says has come to an address, by the contracts of the tokens. */
export function findReceivedTokens(
  logs: TransactionReceipt['logs'],
  receiver: string,
): { address: string; amount: bigint }[] {
  return (logs ?? []).flatMap(({ address, data, topics }) => {
    const [event, , to = ''] = topics;
    const amount = readWholeNumber(data);
    const hasCome = isSameHex(event, tokenTransferLogTopicHash) && isSameHex(`0x${to.slice(-40)}`, receiver);
    return hasCome && amount !== undefined ? [{ address, amount: BigInt(amount.toString()) }] : [];
  });
}
