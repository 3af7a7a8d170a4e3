import type { AccountTransaction } from '@nembra/api-platform-client';

/** Transactions of the accounts service, the newest first, and where it has older ones, the way to them. */
export type AccountHistory = { transactions: readonly AccountTransaction[]; cursor?: string };

const keyOf = ({ chainId, hash }: AccountTransaction) => `${chainId}-${hash}`;

/**
 * What is known after the newest page has been read again. The pages below it are kept, so news cost one request however
 * far the user has scrolled; what was known stays the same object.
 */
export function withNewestPage(known: AccountHistory | undefined, page: AccountHistory): AccountHistory {
  const last = page.transactions.at(-1);
  if (!known || !last) return page;
  const top = known.transactions.slice(0, 2 * page.transactions.length);
  const knownByKey = new Map(top.map((transaction) => [keyOf(transaction), transaction]));
  const newest = page.transactions.map((transaction) => knownByKey.get(keyOf(transaction)) ?? transaction);
  const joint = top.indexOf(newest.at(-1) ?? last);
  // More has happened than a page holds: what lies between is not known.
  if (joint === -1 || !page.cursor) {
    const isSame = newest.length === known.transactions.length && newest.every((one, index) => one === top[index]);
    return isSame && page.cursor === known.cursor ? known : { ...page, transactions: newest };
  }
  if (newest.every((transaction, index) => transaction === top[index])) return known;
  return { ...known, transactions: newest.concat(known.transactions.slice(joint + 1)) };
}

/** The same after the page below the known ones has been read. A service that counts from the top repeats some. */
export function withOlderPage(known: AccountHistory, page: AccountHistory): AccountHistory {
  const keys = new Set(known.transactions.map(keyOf));
  const older = page.transactions.filter((transaction) => !keys.has(keyOf(transaction)));
  return { cursor: page.cursor, transactions: known.transactions.concat(older) };
}
