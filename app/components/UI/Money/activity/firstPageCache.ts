import { type MoneyHistoryPage, MoneyHistoryPageSchema } from '@nembra/money-account-controller';
import { isObject, tryParseJson } from '@nembra/primitives';
import * as v from 'valibot';
import { DAY } from '~/constants/time';
import { openFastStorage } from '~/platform/fast-storage';
import { AppLogger } from '~/util/logger';

/**
 * This storage is deleted with the wallet. The app's own storage would keep the activity for the phone's next owner.
 */
const storage = () => openFastStorage('money');

/** Increase this when the stored format changes: older entries are then ignored. */
const VERSION = 1;

export type CachedFirstPage = { page: MoneyHistoryPage; cachedAt: number };

export const cacheKey = (address: string): string => `money.activity.page1.v${VERSION}.${address.toLowerCase()}`;

/** The first page of the account's activity, if it was stored within the last day. */
export function readCachedFirstPage(address: string | undefined): CachedFirstPage | undefined {
  if (!address) return undefined;
  try {
    const cached = tryParseJson(storage().get(cacheKey(address)) ?? '');
    if (!isObject(cached) || typeof cached.cachedAt !== 'number' || !isObject(cached.page)) return undefined;
    const { cachedAt } = cached;
    const age = Date.now() - cachedAt;
    // A time in the future was stored before the clock was set back.
    return age >= 0 && age <= DAY ? { page: v.parse(MoneyHistoryPageSchema, cached.page), cachedAt } : undefined;
  } catch {
    return undefined;
  }
}

export function writeCachedFirstPage(address: string | undefined, page: MoneyHistoryPage): void {
  if (!address) return;
  const cached: CachedFirstPage = { page, cachedAt: Date.now() };
  try {
    storage().set(cacheKey(address), JSON.stringify(cached));
  } catch (error) {
    AppLogger.error(error, {
      tags: { feature: 'money' },
      context: { name: 'moneyActivityCache', data: { method: 'writeCachedFirstPage' } },
    });
  }
}
