import { isSameHex } from '@nembra/primitives';
import type { TransactionReceipt } from '@nembra/transaction-controller';
import { tokenTransferLogTopicHash } from '../constants';
import { readWholeNumber } from '../values';

type MovedToken = { address: string; amount: bigint };

/** What a receipt says has come to an address, by the contracts of the tokens. */
export const findReceivedTokens = (logs: TransactionReceipt['logs'], receiver: string): MovedToken[] =>
  findTransfers(logs, (_from, to) => isSameHex(to, receiver));

/** The same of what has left one. */
export const findSentTokens = (logs: TransactionReceipt['logs'], sender: string): MovedToken[] =>
  findTransfers(logs, (from) => isSameHex(from, sender));

function findTransfers(logs: TransactionReceipt['logs'], isMeant: (from: string, to: string) => boolean): MovedToken[] {
  return (logs ?? []).flatMap(({ address, data, topics }) => {
    const [event, from = '', to = ''] = topics;
    const amount = readWholeNumber(data);
    const isTransfer = isSameHex(event, tokenTransferLogTopicHash);
    if (!isTransfer || amount === undefined || !isMeant(`0x${from.slice(-40)}`, `0x${to.slice(-40)}`)) return [];
    return [{ address, amount: BigInt(amount.toString()) }];
  });
}
