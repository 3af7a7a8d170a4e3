import { type MoneyHistoryPage, MoneyHistoryPageSchema } from '@nembra/money-account-controller';
import { isObject, tryParseJson } from '@nembra/primitives';
import * as v from 'valibot';
import { DAY } from '~/constants/time';
import { AppLogger } from '~/util/logger';
import { KeyValueStorage } from '~/util/storage';

/** A change of what is stored takes the next number, and leaves the older unread. */
const VERSION = 1;

export type CachedFirstPage = { page: MoneyHistoryPage; cachedAt: number };

export const cacheKey = (address: string): string => `money.activity.page1.v${VERSION}.${address.toLowerCase()}`;

/** What the account's activity began with when it was last read, if that was within a day. */
export function readCachedFirstPage(address: string | undefined): CachedFirstPage | undefined {
  if (!address) return undefined;
  try {
    const cached = tryParseJson(KeyValueStorage.getItemSync(cacheKey(address)) ?? '');
    if (!isObject(cached) || typeof cached.cachedAt !== 'number' || !isObject(cached.page)) return undefined;
    const { cachedAt } = cached;
    const age = Date.now() - cachedAt;
    // One from the future was written before the clock was set back.
    return age >= 0 && age <= DAY ? { page: v.parse(MoneyHistoryPageSchema, cached.page), cachedAt } : undefined;
  } catch {
    return undefined;
  }
}

export function writeCachedFirstPage(address: string | undefined, page: MoneyHistoryPage): void {
  if (!address) return;
  const cached: CachedFirstPage = { page, cachedAt: Date.now() };
  KeyValueStorage.setItem(cacheKey(address), JSON.stringify(cached)).catch((error: unknown) =>
    AppLogger.error(error, {
      tags: { feature: 'money' },
      context: { name: 'moneyActivityCache', data: { method: 'writeCachedFirstPage' } },
    }),
  );
}
