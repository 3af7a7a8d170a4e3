/*
 * Trims and searches lists of transactions and adds to the submit history, without changing the
 * arrays passed in. With a limit, trimming and searching both walk from newest to oldest, count
 * distinct nonces instead of records, and reverse the result to oldest first. The submit history
 * runs the other way, newest first.
 */
import type { Hex } from '@nembra/primitives';
import { isFinalStatus } from '../constants';
import type { SubmitHistoryEntry, TransactionMeta, TransactionSearch } from '../types';

/**
 * Keeps the newest groups of nonce, chain and day, so that a payment and its replacements count as one. Pending
 * transactions always stay.
 */
export function trimTransactionsForState(
  transactions: TransactionMeta[],
  limit: number | undefined,
): TransactionMeta[] {
  if (limit === undefined) return transactions;
  const groups = new Set<string>();
  const newestFirst = [...transactions].sort((a, b) => b.time - a.time);
  const kept = newestFirst.filter(({ txParams, chainId, time, status }) => {
    if (!txParams) return false;
    // `Number` gives 0x1 and 0x01 the same group. Records without a nonce share one group per
    // chain and day.
    const group = `${txParams.nonce}-${Number(chainId)}-${new Date(time).toDateString()}`;
    if (groups.has(group)) return true;
    // A pending transaction passes even when the groups are full and then adds its own, so there
    // can be more groups than `limit`, and older records of that group stay too.
    if (groups.size >= limit && isFinalStatus(status)) return false;
    groups.add(group);
    return true;
  });
  return kept.reverse();
}

export function addToSubmitHistory(
  history: SubmitHistoryEntry[],
  entry: SubmitHistoryEntry,
  limit: number | undefined,
): SubmitHistoryEntry[] {
  const isFull = limit !== undefined && history.length >= limit;
  // The last entry is the oldest, so it makes room.
  return [entry, ...(isFull ? history.slice(0, -1) : history)];
}

/**
 * Search keys that are looked up in `txParams`; other keys are read from the record itself.
 */
const PARAM_FIELDS: ReadonlySet<string> = new Set([
  'authorizationList',
  'data',
  'from',
  'gas',
  'gasLimit',
  'gasPrice',
  'maxFeePerGas',
  'maxPriorityFeePerGas',
  'nonce',
  'to',
  'value',
]);

export function searchTransactions(
  transactions: TransactionMeta[],
  { searchCriteria = {}, initialList, limit }: TransactionSearch,
): TransactionMeta[] {
  const tests = Object.entries(searchCriteria).map(([key, criterion]) => {
    const test = typeof criterion === 'function' ? criterion : (value: unknown) => value === criterion;
    return (transaction: TransactionMeta) => {
      const fields = (PARAM_FIELDS.has(key) ? transaction.txParams : transaction) as Record<string, unknown>;
      return test(fields[key]) !== false;
    };
  });
  const found = (initialList ?? transactions)
    .filter((transaction) => tests.every((test) => test(transaction)))
    .sort((a, b) => a.time - b.time);
  return limit === undefined ? found : keepNewestNonces(found, limit);
}

function keepNewestNonces(oldestFirst: TransactionMeta[], limit: number): TransactionMeta[] {
  const nonces = new Set<Hex | undefined>();
  const kept = [...oldestFirst].reverse().filter(({ txParams: { nonce } }) => {
    // The nonce alone counts here, so equal nonces on different chains or days take up one place.
    if (!nonces.has(nonce) && nonces.size >= limit) return false;
    nonces.add(nonce);
    return true;
  });
  return kept.reverse();
}
