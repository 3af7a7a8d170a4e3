import { isObject, tryParseJson } from '@nembra/primitives';
import { PERPS_DISK_CACHE_MARKETS, PERPS_DISK_CACHE_USER_DATA } from '../constants/perpsConfig';
import type { PerpsMarketCacheEntry, PerpsUserCacheEntry } from '../controller/state';
import type { PerpsDiskCache } from '../types/platform';
import type { PerpsAccountState, PerpsMarketData, PerpsOrder, PerpsPosition, PerpsProviderId } from '../types/records';
import { buildProviderCacheKey } from '../utils/markets';

/** Entries older than this many lifetimes are not shown at all. */
const LONGEST_AGE_IN_TTLS = 1_440;

type StoredMarkets = { providerNetworkKey: string; data: PerpsMarketData[]; timestamp: number };
export type StoredUserData = PerpsUserCacheEntry & { providerNetworkKey: string };
type Payload<Entry> = { entries: Entry[] };

/** The JSON stored under `PERPS_DISK_CACHE_MARKETS`. */
export function buildMarketDataPayload(
  data: PerpsMarketData[],
  provider: PerpsProviderId,
  isTestnet: boolean,
  timestamp: number,
): Payload<StoredMarkets> {
  return { entries: [{ providerNetworkKey: buildProviderCacheKey(provider, isTestnet), data, timestamp }] };
}

/** The JSON stored under `PERPS_DISK_CACHE_USER_DATA`. */
export function buildUserDataPayload(
  positions: PerpsPosition[],
  orders: PerpsOrder[],
  accountState: PerpsAccountState | null,
  address: string,
  provider: PerpsProviderId,
  isTestnet: boolean,
  timestamp: number,
): Payload<StoredUserData> {
  const providerNetworkKey = buildProviderCacheKey(provider, isTestnet);
  return { entries: [{ providerNetworkKey, address, positions, orders, accountState, timestamp }] };
}

export async function persistUserEntriesToDisk(diskCache: PerpsDiskCache, entries: StoredUserData[]): Promise<void> {
  await diskCache.setItem(PERPS_DISK_CACHE_USER_DATA, JSON.stringify({ entries } satisfies Payload<StoredUserData>));
}

export async function clearDiskCache(diskCache: PerpsDiskCache): Promise<void> {
  await Promise.all([PERPS_DISK_CACHE_MARKETS, PERPS_DISK_CACHE_USER_DATA].map((key) => diskCache.removeItem(key)));
}

/** Returns the entries on disk that are missing or older in the given maps. */
export function hydrateFromDiskSync(
  diskCache: PerpsDiskCache,
  markets: Readonly<Record<string, PerpsMarketCacheEntry>>,
  userData: Readonly<Record<string, PerpsUserCacheEntry>>,
  ttlMs: number,
) {
  const start = Date.now();
  const marketUpdates: Record<string, PerpsMarketCacheEntry> = {};
  const userUpdates: Record<string, PerpsUserCacheEntry> = {};
  const isUseful = ({ providerNetworkKey, timestamp }: Stored, known: Readonly<Record<string, Timed>>) =>
    /^(hyperliquid|myx):(mainnet|testnet)$/.test(providerNetworkKey) &&
    timestamp <= start &&
    start - timestamp <= ttlMs * LONGEST_AGE_IN_TTLS &&
    timestamp > (known[providerNetworkKey]?.timestamp ?? 0);

  for (const entry of readEntries(diskCache, PERPS_DISK_CACHE_MARKETS)) {
    const { providerNetworkKey, data, timestamp } = entry;
    if (!isUseful(entry, markets) || !isListOf<PerpsMarketData>(data, 'symbol')) continue;
    // The terminal's prices expire within moments, and the file does not say which DEXs they cover.
    const lasting = data.filter(({ sourceExpiresAt }) => sourceExpiresAt === undefined);
    if (lasting.length === data.length) marketUpdates[providerNetworkKey] = { data, timestamp };
  }
  for (const entry of readEntries(diskCache, PERPS_DISK_CACHE_USER_DATA)) {
    const { providerNetworkKey, address, positions, orders, accountState, timestamp, ...identity } = entry;
    if (!isUseful(entry, userData) || typeof address !== 'string') continue;
    if (!isListOf<PerpsPosition>(positions, 'symbol') || !isListOf<PerpsOrder>(orders, 'orderId')) continue;
    const { hip3ConfigVersion, dexes } = identity;
    userUpdates[providerNetworkKey] = {
      address,
      positions,
      orders,
      accountState: isObject(accountState) ? (accountState as PerpsAccountState) : null,
      timestamp,
      ...(typeof hip3ConfigVersion === 'number' && { hip3ConfigVersion }),
      ...(Array.isArray(dexes) && { dexes }),
    };
  }

  const count = (lists: readonly unknown[][]) => lists.reduce((total, list) => total + list.length, 0);
  return {
    marketUpdates,
    userUpdates,
    stats: {
      marketCount: count(Object.values(marketUpdates).map(({ data }) => data)),
      userPositions: count(Object.values(userUpdates).map(({ positions }) => positions)),
      userOrders: count(Object.values(userUpdates).map(({ orders }) => orders)),
      durationMs: Date.now() - start,
    },
  };
}

type Timed = { timestamp: number };
type Stored = Timed & { providerNetworkKey: string; [field: string]: unknown };

function readEntries(diskCache: PerpsDiskCache, key: string): Stored[] {
  const payload = tryParseJson(diskCache.getItemSync(key) ?? '');
  const entries = isObject(payload) && Array.isArray(payload.entries) ? payload.entries : [];
  return entries.filter(
    (entry): entry is Stored =>
      isObject(entry) && typeof entry.providerNetworkKey === 'string' && typeof entry.timestamp === 'number',
  );
}

const isListOf = <Item>(value: unknown, idField: keyof Item & string): value is Item[] =>
  Array.isArray(value) && value.every((item) => isObject(item) && typeof item[idField] === 'string');
