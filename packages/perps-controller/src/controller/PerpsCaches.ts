/*
 * Decides which cached market and user entries in the host's state may still be shown, and derives
 * the market filter and the snapshot request from the same HIP-3 configuration. A read first loads
 * the disk cache into the state, then collects the provider ids, looks up one entry per id under a
 * provider and network key, and drops entries that fail the checks on age, account or
 * configuration. The DEX list computed from the configuration serves both as part of an entry's
 * identity and as the content of a snapshot request. Writes to disk run one after another on a
 * shared promise.
 */
import { correctedNow, isYoungerThan } from '@nembra/controller-host';
import { isSameAddress } from '@nembra/primitives';
import { MAINNET_HIP3_CONFIG, TESTNET_HIP3_CONFIG } from '../constants/hyperLiquidConfig';
import { parseAssetName } from '../hyperliquid/adapters';
import { hydrateFromDiskSync, persistUserEntriesToDisk, type StoredUserData } from '../services/diskCache';
import type { PerpsHip3Config, PerpsServiceContext } from '../types/context';
import type { PerpsAccountState, PerpsMarketData, PerpsOrder, PerpsPosition, PerpsProviderId } from '../types/records';
import { ensureError } from '../utils/errors';
import {
  type CompiledMarketPattern,
  canonicalizeHyperLiquidDexes,
  compileMarketPattern,
  shouldIncludeMarket,
} from '../utils/marketPatterns';
import { buildProviderCacheKey, clonePerpsMarketData } from '../utils/markets';
import { getSelectedAddress, type PerpsHost } from './host';
import { getPerpsNetwork, type PerpsMarketCacheEntry, type PerpsUserCacheEntry } from './state';

/** User data is valid for twice as long, markets for ten times. */
const CACHE_TTL_MS = 60_000;

type ReadOptions = { skipTTL?: boolean };
/**
 * Entries with a timestamp below since are left out, even when skipTTL lifts the age limit.
 */
type UserReadOptions = ReadOptions & { since?: number };
export type PerpsUserData = {
  positions: PerpsPosition[];
  orders: PerpsOrder[];
  accountState: PerpsAccountState | null;
};

type Options = {
  getHip3Config(): PerpsHip3Config;
  getProviderIds(): Iterable<PerpsProviderId>;
  isMYXProviderEnabled(): boolean;
};

/**
 * Cached data for the perps screens until the first load. Entries of another account or configuration are never
 * returned.
 */
export class PerpsCaches {
  readonly #host: PerpsHost;
  readonly #options: Options;
  #isHydrated = false;
  /**
   * The end of the write queue. Each link ends in a catch, so this promise does not reject and a
   * failed write cannot block the following ones.
   */
  #diskWrites: Promise<void> = Promise.resolve();

  constructor(host: PerpsHost, options: Options) {
    this.#host = host;
    this.#options = options;
  }

  /** The DEXs of a snapshot, or null when only the exchange knows them. */
  getStaticSnapshotDexes(): string[] | null {
    const { enabled, allowlistMarkets } = this.#options.getHip3Config();
    // With HIP-3 off the answer does not depend on the allowlist, so it is known before any
    // pattern is read.
    if (!enabled) return ['main'];
    const config: { AutoDiscoverAll: boolean } = this.#host.state.isTestnet ? TESTNET_HIP3_CONFIG : MAINNET_HIP3_CONFIG;
    if (config.AutoDiscoverAll) return null;
    // The testnet takes its DEXs from the constant; the allowlist has no influence on the list
    // there.
    if (this.#host.state.isTestnet) return canonicalizeHyperLiquidDexes(TESTNET_HIP3_CONFIG.EnabledDexs);
    const dexes = allowlistMarkets.map(readDexOfPattern);
    // A single pattern without a readable DEX turns the whole answer into null, because a list
    // that lacks a DEX would pass for a complete one. For example, 'XYZ' and 'xyz:GOLD' both give
    // xyz and end as main and xyz, while adding 'XYZ:TSLA' gives null.
    return dexes.every((dex) => dex !== undefined) ? canonicalizeHyperLiquidDexes(dexes) : null;
  }

  /** Stored with every exchange entry; an entry is only returned while it matches. */
  getIdentity(): { hip3ConfigVersion: number; dexes?: string[] } {
    const dexes = this.getStaticSnapshotDexes();
    // When the DEXs are unknown the field is left out instead of being stored as null, and
    // #hasCurrentIdentity looks for exactly that.
    return { hip3ConfigVersion: this.#host.state.hip3ConfigVersion, ...(dexes && { dexes }) };
  }

  /**
   * Unknown current DEXs match nothing, not even an entry that has no DEXs itself. The lists are
   * compared index by index, so the same DEXs in another order count as a different configuration.
   * Both sides must therefore come from getStaticSnapshotDexes.
   */
  #hasCurrentIdentity({ hip3ConfigVersion, dexes }: Pick<PerpsUserCacheEntry, 'hip3ConfigVersion' | 'dexes'>): boolean {
    const current = this.getIdentity();
    return (
      hip3ConfigVersion === current.hip3ConfigVersion &&
      current.dexes !== undefined &&
      current.dexes.length === dexes?.length &&
      current.dexes.every((dex, index) => dex === dexes[index])
    );
  }

  isMarketCacheEntryCurrent(
    providerId: string,
    entry: PerpsMarketCacheEntry,
    { skipTTL = false }: ReadOptions = {},
  ): boolean {
    // An entry with sourceExpiresAt is judged by that time and by its identity, an entry without
    // it by its age alone.
    const { sourceExpiresAt, timestamp } = entry;
    // The added millisecond makes the limit inclusive: an entry of exactly 600,000 ms still
    // counts, one of 600,001 ms does not.
    if (sourceExpiresAt === undefined) return skipTTL || isYoungerThan(10 * CACHE_TTL_MS + 1, timestamp);
    // skipTTL has no effect here, so prices past their end are not shown even for the first
    // moment. The end is compared with the corrected time, since a device clock that runs fast
    // would end it too early.
    return providerId === 'hyperliquid' && correctedNow() < sourceExpiresAt && this.#hasCurrentIdentity(entry);
  }

  /**
   * Checks the account and the configuration but not the age, which the caller has to test itself.
   * For providers other than hyperliquid the address alone decides.
   */
  isUserCacheIdentityCurrent(providerId: string, entry: PerpsUserCacheEntry, address: string): boolean {
    if (!isSameAddress(entry.address, address)) return false;
    return providerId !== 'hyperliquid' || this.#hasCurrentIdentity(entry);
  }

  /**
   * Also accepts providers that have a cache entry but are not registered, so that their data can
   * be read before they are. With only hyperliquid registered on mainnet, the keys
   * 'hyperliquid:mainnet' and 'myx:mainnet' give hyperliquid and myx if MYX is enabled;
   * 'myx:testnet' adds nothing.
   */
  getAggregatedCacheProviderIds(keys: readonly string[]): string[] {
    const registered = [...this.#options.getProviderIds()];
    const network = getPerpsNetwork(this.#host.state);
    const cached = keys.flatMap((key) => {
      const [providerId = '', networkKey] = key.split(':');
      const isKnown =
        providerId === 'hyperliquid' ||
        registered.some((id) => id === providerId) ||
        (providerId === 'myx' && this.#options.isMYXProviderEnabled());
      return networkKey === network && isKnown ? providerId : [];
    });
    // The set keeps the first occurrence of an id, so registered providers come first and in their
    // own order. Merged rows follow this order.
    return [...new Set<string>([...registered, ...cached])];
  }

  /**
   * The keys matter only in aggregated mode; otherwise the active provider is the one candidate,
   * whether it has an entry or not.
   */
  #getProviderIds(keys: readonly string[]): string[] {
    const { activeProvider } = this.#host.state;
    return activeProvider === 'aggregated' ? this.getAggregatedCacheProviderIds(keys) : [activeProvider];
  }

  getCachedMarketDataForActiveProvider(options?: ReadOptions): PerpsMarketData[] | null {
    // Has to come before the state is read below, or the entries just loaded from disk could be
    // missed.
    this.hydrateCacheFromDiskSync();
    const { cachedMarketDataByProvider, isTestnet } = this.#host.state;
    const rows = this.#getProviderIds(Object.keys(cachedMarketDataByProvider)).flatMap((providerId) => {
      const entry = cachedMarketDataByProvider[buildProviderCacheKey(providerId as PerpsProviderId, isTestnet)];
      return entry && this.isMarketCacheEntryCurrent(providerId, entry, options)
        ? clonePerpsMarketData(entry.data)
        : [];
    });
    // A valid entry without rows also ends as null, so callers cannot tell an empty market list
    // from a missing one.
    return rows.length > 0 ? rows : null;
  }

  getCachedUserDataForActiveProvider({ skipTTL = false, since = 0 }: UserReadOptions = {}): PerpsUserData | null {
    const address = getSelectedAddress(this.#host);
    // Without an account nothing can match, and the disk is left unread.
    if (!address) return null;
    this.hydrateCacheFromDiskSync();
    const { activeProvider, cachedUserDataByProvider, isTestnet } = this.#host.state;
    const valid = this.#getProviderIds(Object.keys(cachedUserDataByProvider)).flatMap((providerId) => {
      const entry = cachedUserDataByProvider[buildProviderCacheKey(providerId as PerpsProviderId, isTestnet)];
      // Unlike the market limit this one is exclusive: user data of exactly 120,000 ms is already
      // too old.
      const isFresh =
        entry && entry.timestamp >= since && (skipTTL || isYoungerThan(2 * CACHE_TTL_MS, entry.timestamp));
      return isFresh && this.isUserCacheIdentityCurrent(providerId, entry, address) ? { providerId, entry } : [];
    });
    const [first] = valid;
    if (!first) return null;
    // Outside aggregated mode there is at most one candidate, so the first entry is the whole
    // result.
    const { positions, orders, accountState } = first.entry;
    if (activeProvider !== 'aggregated') return { positions, orders, accountState };
    // Positions and orders of all valid providers are joined, but account states are not added up:
    // the one of hyperliquid is taken, or null if it has no valid entry.
    return {
      positions: valid.flatMap(({ entry }) => entry.positions),
      orders: valid.flatMap(({ entry }) => entry.orders),
      accountState: valid.find(({ providerId }) => providerId === 'hyperliquid')?.entry.accountState ?? null,
    };
  }

  /** Runs once, before the first read of a cache. */
  hydrateCacheFromDiskSync(): void {
    if (this.#isHydrated) return;
    // Set before the work starts, so that a read triggered by the update below does not load
    // again. A load that throws is not repeated either.
    this.#isHydrated = true;
    const { infrastructure, state, update } = this.#host;
    const { cachedMarketDataByProvider, cachedUserDataByProvider } = state;
    const { marketUpdates, userUpdates, stats } = hydrateFromDiskSync(
      infrastructure.diskCache,
      cachedMarketDataByProvider,
      cachedUserDataByProvider,
      CACHE_TTL_MS,
    );
    // Without this check an empty disk cache would still cause a state update.
    if (Object.keys(marketUpdates).length + Object.keys(userUpdates).length > 0) {
      update((draft) => {
        Object.assign(draft.cachedMarketDataByProvider, marketUpdates);
        Object.assign(draft.cachedUserDataByProvider, userUpdates);
      });
    }
    infrastructure.debugLogger.log('PerpsController: Disk cache hydrated (sync)', {
      markets: stats.marketCount,
      positions: stats.userPositions,
      orders: stats.userOrders,
      duration_ms: stats.durationMs,
    });
  }

  /** Writes in sequence. A failed write is ignored, as the next one stores everything again. */
  persistUserCacheToDisk(): Promise<void> {
    // The entries are collected when the method is called, not when their turn in the queue comes.
    // The pattern admits keys with one colon and a known network: 'myx:testnet' is written, while
    // 'aggregated:mainnet' and 'myx:other' are not.
    const entries = Object.entries(this.#host.state.cachedUserDataByProvider).flatMap(
      ([providerNetworkKey, entry]): StoredUserData[] =>
        /^(?!aggregated:)[^:]+:(mainnet|testnet)$/.test(providerNetworkKey) ? [{ providerNetworkKey, ...entry }] : [],
    );
    const { diskCache } = this.#host.infrastructure;
    this.#diskWrites = this.#diskWrites.then(() => persistUserEntriesToDisk(diskCache, entries)).catch(() => {});
    return this.#diskWrites;
  }

  /** Resolves when all writes have ended. */
  settled(): Promise<void> {
    // Covers the writes queued up to this call; a write added later extends a newer promise.
    return this.#diskWrites;
  }

  /**
   * The patterns are compiled once and kept by the returned function. After a change of the lists
   * a new filter has to be built, as the old one goes on using the former lists.
   */
  buildMarketAllowedFilter(): (symbol: string) => boolean {
    const { enabled, allowlistMarkets, blocklistMarkets } = this.#options.getHip3Config();
    const allowlist = this.#compilePatternsSafely(allowlistMarkets);
    const blocklist = this.#compilePatternsSafely(blocklistMarkets);
    return (symbol) => shouldIncludeMarket(symbol, parseAssetName(symbol).dex, enabled, allowlist, blocklist);
  }

  #compilePatternsSafely(patterns: readonly string[]): CompiledMarketPattern[] {
    // Each pattern is compiled on its own, so an invalid one is logged and left out while the
    // others keep working.
    return patterns.flatMap((pattern) => {
      try {
        return { pattern, matcher: compileMarketPattern(pattern) };
      } catch (error) {
        const { message } = ensureError(error);
        this.#host.infrastructure.debugLogger.log('PerpsController: Market pattern left out', { message });
        return [];
      }
    });
  }

  buildGlobalSnapshotContext(): PerpsServiceContext['globalSnapshot'] {
    const { infrastructure, state } = this.#host;
    const { terminalApi, terminalMarketService } = infrastructure;
    const canFetch = Boolean(terminalApi?.globalSnapshotUrl || terminalMarketService?.fetchGlobalSnapshot);
    const enabledDexes = this.getStaticSnapshotDexes();
    const { activeProvider, isTestnet } = state;
    // A snapshot request must name its DEXs, so there is no context while getStaticSnapshotDexes
    // returns null.
    if (!canFetch || activeProvider !== 'hyperliquid' || !enabledDexes) return undefined;
    const { hip3ConfigVersion } = this.#host.state;
    const { enabled, allowlistMarkets } = this.#options.getHip3Config();
    // isWhole is true when HIP-3 is off, or on mainnet with a non-empty allowlist. With HIP-3 on,
    // the testnet and an empty allowlist both give false.
    return {
      request: { provider: 'hyperliquid', network: getPerpsNetwork(state), enabledDexes },
      // Compares the state at the time of the call with the values captured when the context was
      // built, so a context outdated by a switch of provider, network or configuration can be
      // recognized.
      isCurrent: () => {
        const now = this.#host.state;
        return (
          now.activeProvider === 'hyperliquid' &&
          now.isTestnet === isTestnet &&
          now.hip3ConfigVersion === hip3ConfigVersion
        );
      },
      isMarketAllowed: this.buildMarketAllowedFilter(),
      isWhole: !enabled || (!isTestnet && allowlistMarkets.length > 0),
    };
  }
}

/** "xyz" and "xyz:TSLA" name the DEX xyz. Undefined for a pattern without a DEX. */
function readDexOfPattern(pattern: string): string | undefined {
  const colon = pattern.indexOf(':');
  // Covers both a missing colon (-1) and one at the start (0); ':TSLA' then fails the expression
  // because of its colon. A bare name may be in upper case and is lowered, so 'XYZ' gives xyz.
  if (colon <= 0) return /^[a-z][a-z0-9]*$/iu.test(pattern) ? pattern.toLowerCase() : undefined;
  const dex = pattern.slice(0, colon);
  // A name before a colon must already be in lower case, so 'XYZ:TSLA' gives undefined, while
  // 'xyz:TSLA' gives xyz.
  return /^[a-z0-9][a-z0-9-]*$/.test(dex) ? dex : undefined;
}
