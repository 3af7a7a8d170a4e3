import type { CardTransaction } from '@nembra/card-controller';
import type { MoneyApiActivity, MoneyHistoryPage } from '@nembra/money-account-controller';
import type { TransactionMeta } from '@nembra/transaction-controller';

/**
 * One row of the money account's activity. `kind` names its source: the wallet's own record, the back end or the card's
 * issuer.
 */
export type MoneyActivityEntry = { id: string; time: number } & (
  | { kind: 'onchain'; tx: TransactionMeta }
  | { kind: 'accountsApi'; tx: MoneyApiActivity }
  | { kind: 'cardProvider'; tx: CardTransaction }
);

export const MoneyActivityFilter = {
  All: 'all',
  Deposits: 'deposits',
  Transfers: 'transfers',
  Purchases: 'purchases',
} as const;
export type MoneyActivityFilter = (typeof MoneyActivityFilter)[keyof typeof MoneyActivityFilter];
export type MoneyActivityBuckets = Record<MoneyActivityFilter, MoneyActivityEntry[]>;

export const onchainItem = (tx: TransactionMeta): MoneyActivityEntry => ({
  kind: 'onchain',
  id: tx.id,
  time: tx.time ?? 0,
  tx,
});
export const accountsApiItem = (tx: MoneyApiActivity): MoneyActivityEntry => ({
  kind: 'accountsApi',
  id: tx.hash,
  time: tx.time,
  tx,
});
export const cardProviderItem = (tx: CardTransaction): MoneyActivityEntry => ({
  kind: 'cardProvider',
  id: tx.id,
  time: tx.timestamp,
  tx,
});

/**
 * Joins the pages. A page may repeat the end of the previous one, but equal items within one page are separate actions
 * of a payment.
 */
export function joinHistoryPages(pages: readonly MoneyHistoryPage[]): MoneyApiActivity[] {
  const told = new Set<string>();
  return pages.flatMap(({ items }) => {
    const texts = items.map((one) => JSON.stringify(one));
    const news = items.filter((_, index) => !told.has(texts[index]!));
    for (const text of texts) told.add(text);
    return news;
  });
}

/** All entries, newest first. An entry from the back end replaces the wallet's own record with the same hash. */
export function mergeMoneyActivity(
  onchain: readonly TransactionMeta[],
  activities: readonly MoneyApiActivity[],
  cardTransactions: readonly CardTransaction[] = [],
): MoneyActivityEntry[] {
  const told = new Set(activities.map(({ hash }) => hash.toLowerCase()));
  const own = onchain.filter(({ hash }) => !hash || !told.has(hash.toLowerCase()));
  const entries = activities.map(accountsApiItem);
  const byHash = new Map<string, number>();
  for (const entry of entries) {
    const count = (byHash.get(entry.id) ?? 0) + 1;
    byHash.set(entry.id, count);
    if (count > 1) entry.id = `${entry.id}-${count}`;
  }
  return [...own.map(onchainItem), ...entries, ...cardTransactions.map(cardProviderItem)].sort(
    (a, b) => b.time - a.time || (a.id < b.id ? -1 : a.id > b.id ? 1 : 0),
  );
}

type OnchainLists = Record<'all' | 'deposits' | 'transfers', readonly TransactionMeta[]>;

/**
 * The lists of the four filters. Entries as old as `floor` or older are hidden: one of the sources may not have loaded
 * that far.
 */
export function buildMoneyActivityBuckets(
  onchain: OnchainLists,
  activities: readonly MoneyApiActivity[],
  floor = Number.NEGATIVE_INFINITY,
  cardTransactions: readonly CardTransaction[] = [],
): MoneyActivityBuckets {
  const list = (own: readonly TransactionMeta[], ofCard: readonly CardTransaction[] = []) =>
    mergeMoneyActivity(own, activities, ofCard).filter(
      ({ time }) => floor === Number.NEGATIVE_INFINITY || time > floor,
    );
  const isOnchain = ({ kind }: MoneyActivityEntry) => kind === 'onchain';
  return {
    all: list(onchain.all, cardTransactions),
    deposits: list(onchain.deposits).filter(isOnchain),
    transfers: list(onchain.transfers).filter(isOnchain),
    purchases: list([], cardTransactions),
  };
}

/** The UTC day of an entry, whatever the phone's time zone. */
export const getMoneyActivityDateKeyUtc = ({ time }: Pick<MoneyActivityEntry, 'time'>): string =>
  new Date(time).toISOString().slice(0, 10);
