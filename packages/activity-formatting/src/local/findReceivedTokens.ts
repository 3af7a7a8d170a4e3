import { isSameHex } from '@nembra/primitives';
import type { TransactionReceipt } from '@nembra/transaction-controller';
import { tokenTransferLogTopicHash } from '../constants';
import { readWholeNumber } from '../values';

type MovedToken = { address: string; amount: bigint; to: string };

/** The tokens that an address received, by a receipt's logs. */
export const findReceivedTokens = (logs: TransactionReceipt['logs'], receiver: string): MovedToken[] =>
  findTransfers(logs, (_from, to) => isSameHex(to, receiver));

/** The tokens that an address sent, by a receipt's logs. */
export const findSentTokens = (logs: TransactionReceipt['logs'], sender: string): MovedToken[] =>
  findTransfers(logs, (from) => isSameHex(from, sender));

function findTransfers(logs: TransactionReceipt['logs'], isMeant: (from: string, to: string) => boolean): MovedToken[] {
  return (logs ?? []).flatMap(({ address, data, topics }) => {
    const [event, from = '', to = ''] = topics;
    const amount = readWholeNumber(data);
    const isTransfer = isSameHex(event, tokenTransferLogTopicHash);
    const receiver = `0x${to.slice(-40)}`;
    if (!isTransfer || amount === undefined || !isMeant(`0x${from.slice(-40)}`, receiver)) return [];
    return [{ address, amount: BigInt(amount.toString()), to: receiver }];
  });
}
