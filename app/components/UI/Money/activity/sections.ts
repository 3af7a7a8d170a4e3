/*
 * Turns a flat list of activity entries into titled sections. Pending on-chain entries are split
 * off first and the rest are grouped by UTC day. Both steps keep the incoming order, so the days
 * run from newest to oldest only if the input does.
 */
import { locale, strings } from '~/locales/i18n';
import { getIntlDateTimeFormatter } from '~/util/intl';
import { getMoneyTransactionStatus } from './describeOnchain';
import { getMoneyActivityDateKeyUtc, type MoneyActivityEntry } from './entries';

export type MoneyActivitySection = { title: string; data: MoneyActivityEntry[]; isPending?: true };

/** One section for each UTC day, in the order of the entries. */
export function groupByDate(entries: readonly MoneyActivityEntry[]): MoneyActivitySection[] {
  // A Map keeps its keys in insertion order, so each day stands where its first entry was.
  const days = new Map<string, MoneyActivityEntry[]>();
  for (const entry of entries) {
    const key = getMoneyActivityDateKeyUtc(entry);
    const day = days.get(key);
    if (day) day.push(entry);
    else days.set(key, [entry]);
  }
  return [...days].map(([key, data]) => ({ title: writeDay(key), data }));
}

/**
 * The key names a UTC day, so it is both parsed and written in UTC. West of UTC, local formatting
 * would turn 2026-12-27 into December 26.
 */
const writeDay = (key: string) =>
  getIntlDateTimeFormatter(locale, { dateStyle: 'long', timeZone: 'UTC' }).format(new Date(`${key}T00:00:00.000Z`));

/**
 * Only the wallet's own records can be pending here; entries from other sources go straight to
 * their day.
 */
const isPending = (entry: MoneyActivityEntry) =>
  entry.kind === 'onchain' && getMoneyTransactionStatus(entry.tx) === 'pending';

/** Pending entries come first, above all days. */
export function toSections(entries: readonly MoneyActivityEntry[]): MoneyActivitySection[] {
  const pending = entries.filter(isPending);
  const days = groupByDate(entries.filter((entry) => !isPending(entry)));
  if (pending.length === 0) return days;
  return [{ title: strings('money.activity.pending'), data: pending, isPending: true }, ...days];
}
