import type { CardTransaction } from '@nembra/card-controller';
import type { MoneyApiActivity } from '@nembra/money-account-controller';
import type { TransactionMeta } from '@nembra/transaction-controller';

/** One row of the money account's activity, and who tells of it: the wallet, the back end or the card's issuer. */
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

/** All of them, the newest first. What the back end tells of stands for the wallet's own record of the same hash. */
export function mergeMoneyActivity(
  onchain: readonly TransactionMeta[],
  activities: readonly MoneyApiActivity[],
  cardTransactions: readonly CardTransaction[] = [],
): MoneyActivityEntry[] {
  const told = new Set(activities.map(({ hash }) => hash.toLowerCase()));
  const own = onchain.filter(({ hash }) => !hash || !told.has(hash.toLowerCase()));
  return [...own.map(onchainItem), ...activities.map(accountsApiItem), ...cardTransactions.map(cardProviderItem)].sort(
    (a, b) => b.time - a.time || (a.id < b.id ? -1 : a.id > b.id ? 1 : 0),
  );
}

type OnchainLists = Record<'all' | 'deposits' | 'transfers', readonly TransactionMeta[]>;

/** The lists of the four filters. Nothing as old as `floor` is shown: there, one of the sources may still lack something. */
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

/** The day of an entry, wherever the phone is. */
export const getMoneyActivityDateKeyUtc = ({ time }: Pick<MoneyActivityEntry, 'time'>): string =>
  new Date(time).toISOString().slice(0, 10);
