import type { AccountTransaction } from '@nembra/api-platform-client';

/** Loaded transactions of the accounts service, the newest first. `cursor` leads to older ones, if there are any. */
export type AccountHistory = { transactions: readonly AccountTransaction[]; cursor?: string };

const keyOf = ({ chainId, hash }: AccountTransaction) => `${chainId}-${hash}`;

/**
 * Merges a fresh first page into the loaded history. Older pages are kept, so a refresh takes one request however far
 * the user has scrolled. Known transactions stay the same objects.
 */
export function withNewestPage(known: AccountHistory | undefined, page: AccountHistory): AccountHistory {
  const last = page.transactions.at(-1);
  if (!known || !last) return page;
  const top = known.transactions.slice(0, 2 * page.transactions.length);
  const knownByKey = new Map(top.map((transaction) => [keyOf(transaction), transaction]));
  const newest = page.transactions.map((transaction) => knownByKey.get(keyOf(transaction)) ?? transaction);
  const joint = top.indexOf(newest.at(-1) ?? last);
  // Replace the known transactions if the new page doesn't reach them, because those in between are missing, and if
  // it is the whole history.
  if (joint === -1 || !page.cursor) {
    const isSame = newest.length === known.transactions.length && newest.every((one, index) => one === top[index]);
    return isSame && page.cursor === known.cursor ? known : { ...page, transactions: newest };
  }
  if (newest.every((transaction, index) => transaction === top[index])) return known;
  return { ...known, transactions: newest.concat(known.transactions.slice(joint + 1)) };
}

/** Adds the next older page. It can repeat known transactions if new ones were made meanwhile. */
export function withOlderPage(known: AccountHistory, page: AccountHistory): AccountHistory {
  const keys = new Set(known.transactions.map(keyOf));
  const older = page.transactions.filter((transaction) => !keys.has(keyOf(transaction)));
  return { cursor: page.cursor, transactions: known.transactions.concat(older) };
}
