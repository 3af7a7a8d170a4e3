/*
 * Exercises the whole controller through its public methods, with the clock stopped, a map in
 * place of the disk and a test messenger that answers for the other controllers. Each case builds
 * its own controller with createController, passing the stored state, the remote flags and, if
 * needed, a loader for the MYX provider. The cases share the stopped clock, and cached entries are
 * dated relative to its time, so limits can be checked to the millisecond. They cover overlapping
 * starts, switches and stops, the choice of provider, the validity of cached data, region checks
 * and stored preferences.
 */
import type { AccountTreeControllerActions, AccountTreeControllerEvents } from '@nembra/account-tree-controller';
import type { AccountsControllerEvents } from '@nembra/accounts-controller';
import type { GeolocationControllerActions } from '@nembra/geolocation-controller';
import type {
  RemoteFeatureFlagControllerActions,
  RemoteFeatureFlagControllerEvents,
} from '@nembra/remote-feature-flag-controller';
import {
  sampleAccount,
  secondSampleAccount,
  setClockAhead,
  stopClock,
  TEST_TIME,
  TestRootMessenger,
} from '@nembra/test-kit';
import type { TransactionControllerEvents } from '@nembra/transaction-controller';
import { describe, expect, it, vi } from 'vitest';
import { PERPS_DISK_CACHE_USER_DATA } from '../constants/perpsConfig';
import { persistUserEntriesToDisk } from '../services/diskCache';
import type { PerpsPlatformDependencies } from '../types/platform';
import { PerpsController } from './PerpsController';
import type { PerpsControllerState, PerpsMarketCacheEntry, PerpsUserCacheEntry } from './state';

type Actions = RemoteFeatureFlagControllerActions | AccountTreeControllerActions | GeolocationControllerActions;
type Events =
  | RemoteFeatureFlagControllerEvents
  | AccountsControllerEvents
  | AccountTreeControllerEvents
  | TransactionControllerEvents;

/**
 * Stopped when the module loads, before any case dates an entry. With a running clock, the rows
 * that sit exactly on a limit would fail at random.
 */
const clock = stopClock();
const { address } = sampleAccount;

/**
 * Builds a controller with its surroundings and returns both, so that a case can change the disk,
 * the wallet or the flags afterwards. Leaving out loadMYXProvider stands for a build without that
 * provider.
 */
function createController(
  state: Partial<PerpsControllerState> = {},
  flags: Record<string, unknown> = {},
  loadMYXProvider?: () => Promise<unknown>,
) {
  const root = new TestRootMessenger<Actions, Events>();
  const disk = new Map<string, string>();
  const trackPerpsEvent = vi.fn();
  // The handlers below read this object at each call, so a case can still replace getGeolocation
  // after the controller exists.
  const wallet = { account: sampleAccount, getGeolocation: async () => 'US-NY' };
  root.answer({
    'RemoteFeatureFlagController:getState': () => ({ remoteFeatureFlags: flags as never, cacheTimestamp: 0 }),
    'AccountTreeController:getAccountsFromSelectedAccountGroup': () => [wallet.account],
    'GeolocationController:getGeolocation': () => wallet.getGeolocation(),
  });
  // The cast hides missing members from the type checker. If the controller comes to need another
  // dependency, the cases fail at run time and not on compilation.
  const infrastructure = {
    logger: { error: () => {} },
    debugLogger: { log: () => {} },
    tracer: { trace: () => {}, endTrace: () => {}, setMeasurement: () => {} },
    metrics: { isEnabled: () => true, trackPerpsEvent },
    featureFlags: { validateVersionGated: () => undefined },
    diskCache: {
      // A missing key must read as null and without waiting, because the cache is loaded
      // synchronously within a read. The map itself is returned to the case, which can plant or
      // inspect content.
      getItemSync: (key: string) => disk.get(key) ?? null,
      setItem: async (key: string, value: string) => void disk.set(key, value),
      removeItem: async (key: string) => void disk.delete(key),
    },
  } as unknown as PerpsPlatformDependencies;
  const clientConfig = {
    // No server listens there.
    hyperliquid: { apiUrls: { mainnet: 'http://127.0.0.1:1', testnet: 'http://127.0.0.1:1' } },
    providerCredentials: {
      hyperliquid: { builderAddressMainnet: '', builderAddressTestnet: '' },
      myx: { enabled: true, appIdMainnet: '', appIdTestnet: 'test', apiSecretMainnet: '', brokerAddressMainnet: '' },
    },
    loadMYXProvider,
    fallbackBlockedRegions: ['US'],
    fallbackHip3Enabled: true,
    fallbackHip3AllowlistMarkets: [],
    fallbackHip3BlocklistMarkets: [],
  };
  const messenger = root.createChild('PerpsController', {
    actions: [
      'RemoteFeatureFlagController:getState',
      'AccountTreeController:getAccountsFromSelectedAccountGroup',
      'GeolocationController:getGeolocation',
    ],
    events: [
      'RemoteFeatureFlagController:stateChange',
      'AccountsController:selectedAccountChange',
      'AccountTreeController:selectedAccountGroupChange',
      'TransactionController:transactionStatusUpdated',
    ],
  });
  const controller = new PerpsController({
    messenger: messenger as never,
    state,
    infrastructure,
    clientConfig: clientConfig as never,
  });
  return { controller, root, disk, infrastructure, trackPerpsEvent, wallet };
}

// One network is missing from the watchlist, and the trade configurations are present but
// undefined. Both have to be filled from the defaults without losing the stored BTC.
it('adds missing fields to the stored state of an older version', () => {
  const { controller } = createController({
    watchlistMarkets: { mainnet: ['BTC'] } as never,
    tradeConfigurations: undefined,
  });
  expect(controller.state).toMatchObject({
    watchlistMarkets: { mainnet: ['BTC'], testnet: [] },
    tradeConfigurations: { mainnet: {}, testnet: {} },
  });
  // An optional setting that was not stored stays absent; it must not appear as a key with an
  // invented value.
  expect(controller.state).not.toHaveProperty('maxSlippageBps');
});

it('ends on the chosen network when a switch follows the start at once', async () => {
  const { controller } = createController();
  // Neither call is awaited here, so the switch arrives while the first start is still running.
  // Awaiting the start first would only test an ordinary switch.
  const started = controller.init();
  const switched = controller.toggleTestnet();
  // While the switch is under way, a deposit must be refused and not sent to the provider of the
  // network being left.
  await expect(controller.depositWithConfirmation({ amount: '10' })).rejects.toThrow('CLIENT_REINITIALIZING');
  expect(await switched).toEqual({ success: true, isTestnet: true });
  // The first start has to end as well before the check below, since a late finish could put its
  // mainnet provider back in place.
  await started;
  // Checks the provider and not just the state: the asset id has to carry the testnet's chain,
  // even though a mainnet start was begun first.
  expect(controller.getWithdrawalRoutes()[0]?.assetId).toMatch(/^eip155:421614/);
  await controller.disconnect();
});

it('is initialized after a disconnect and a start at the same time', async () => {
  const { controller } = createController();
  await controller.init();
  // Both calls are made before either has finished, the disconnect first. The later call must win;
  // if the disconnect ended last, getActiveProvider would throw CLIENT_NOT_INITIALIZED.
  await Promise.all([controller.disconnect(), controller.init()]);
  expect(controller.getActiveProvider().protocolId).toBe('hyperliquid');
  await controller.disconnect();
});

describe('the MYX provider', () => {
  // The const assertion keeps the literal type, without which the string would not fit the type of
  // activeProvider.
  const state = { activeProvider: 'myx' } as const;

  it('is skipped when the build has none, or when it cannot be loaded', async () => {
    // The first round has no loader at all, the second has one that rejects. Both must fall back
    // to hyperliquid and store that choice in the state.
    for (const load of [undefined, () => Promise.reject(new Error('Damaged'))]) {
      const { controller } = createController(state, {}, load);
      // Two starts at the same time must share one attempt, which the count of 1 below confirms.
      await Promise.all([controller.init(), controller.init()]);
      expect(controller.state).toMatchObject({ activeProvider: 'hyperliquid', initializationAttempts: 1 });
      expect(controller.getActiveProvider().protocolId).toBe('hyperliquid');
      await controller.disconnect();
      // The provider must be gone once the disconnect has resolved; the getter throws instead of
      // returning a closed one.
      expect(() => controller.getActiveProvider()).toThrow('CLIENT_NOT_INITIALIZED');
    }
  });

  it('is created with its keys and used when active', async () => {
    // Records the options given to the constructor, as the instance itself is created inside the
    // controller.
    const built = vi.fn();
    // A minimal provider with recognizable answers. It has no methods for the connection state,
    // which the subscription below relies on.
    class MYXProvider {
      protocolId = 'myx';
      disconnect = async () => ({ success: true });
      getPositions = async () => [];
      getOpenOrders = async () => [];
      getAccountState = async () => ({ totalBalance: '7' });
      getMarketDataWithPrices = async () => [];

      constructor(options: object) {
        built(options);
      }
    }
    // The loader resolves to the class itself, not to a module that contains it.
    const { controller } = createController(state, {}, async () => MYXProvider);
    await controller.init();
    // The options name mainnet, yet the expected app id is the one configured for the testnet.
    expect(built.mock.calls[0]?.[0]).toMatchObject({ isTestnet: false, myxAuthConfig: { appId: 'test' } });
    // The balance of 7 exists only in the class above, so this shows that the call reached it.
    expect(await controller.getAccountState()).toEqual({ totalBalance: '7' });
    const listener = vi.fn();
    controller.subscribeToConnectionState(listener);
    // A provider that cannot report its connection still gives the listener one answer, at once
    // during the subscription: disconnected, with 0 attempts.
    expect(listener).toHaveBeenCalledExactlyOnceWith('disconnected', 0);
    await controller.disconnect();
  });
});

describe('the cache', () => {
  const MINUTE = 60_000;
  // Must equal what a controller built with the flags below computes for itself. 'XYZ' and
  // 'xyz:GOLD' name the same DEX, so the list is main and xyz, in this order.
  const identity = { hip3ConfigVersion: 1, dexes: ['main', 'xyz'] };
  const flags = { perpsHip3AllowlistMarkets: ['XYZ', 'xyz:GOLD'] };
  const data = [{ symbol: 'BTC' }] as never;

  // The first four rows have no sourceExpiresAt and are judged by age: exactly 600,000 ms passes,
  // one more does not, and a timestamp in the future is no sign of youth. The last three have one.
  // There the end is exclusive, so an entry that ends right now is refused, and skipTTL rescues
  // neither ended prices nor another configuration version.
  it.each<{ name: string; entry: Partial<PerpsMarketCacheEntry>; skipTTL?: boolean; isServed: boolean }>([
    { name: 'of ten minutes ago', entry: { timestamp: TEST_TIME - 10 * MINUTE }, isServed: true },
    { name: 'a moment older', entry: { timestamp: TEST_TIME - 10 * MINUTE - 1 }, isServed: false },
    {
      name: 'from before the clock was set back by an hour',
      entry: { timestamp: TEST_TIME + 60 * MINUTE },
      isServed: false,
    },
    { name: 'old, for the first moment', entry: { timestamp: 1 }, skipTTL: true, isServed: true },
    { name: 'with live prices', entry: { sourceExpiresAt: TEST_TIME + 1, ...identity }, isServed: true },
    {
      name: 'with prices that ran out',
      entry: { sourceExpiresAt: TEST_TIME, ...identity },
      skipTTL: true,
      isServed: false,
    },
    {
      name: 'of other lists',
      entry: { sourceExpiresAt: TEST_TIME + 1, ...identity, hip3ConfigVersion: 0 },
      skipTTL: true,
      isServed: false,
    },
  ])('returns markets $name: $isServed', ({ entry, skipTTL, isServed }) => {
    // The row is spread last, so its timestamp replaces the default; rows without one count as
    // written just now.
    const cachedMarketDataByProvider = { 'hyperliquid:mainnet': { data, timestamp: TEST_TIME, ...entry } };
    const { controller } = createController({ cachedMarketDataByProvider }, flags);
    expect(controller.getCachedMarketDataForActiveProvider({ skipTTL })).toEqual(isServed ? data : null);
  });

  it('returns live prices while they hold for the back end, on a phone that is an hour fast', async () => {
    await setClockAhead(60 * MINUTE);
    // The device shows TEST_TIME, but the corrected time is 60 minutes earlier. Prices that end 59
    // minutes before TEST_TIME therefore hold for another minute, although the device clock alone
    // would call them expired.
    const entry = { data, timestamp: TEST_TIME, sourceExpiresAt: TEST_TIME - 59 * MINUTE, ...identity };
    const { controller } = createController({ cachedMarketDataByProvider: { 'hyperliquid:mainnet': entry } }, flags);
    expect(controller.getCachedMarketDataForActiveProvider()).toEqual(data);
  });

  // The limit is exclusive here, so exactly two minutes is too old, unlike the ten minutes of
  // markets. The first row stores the address in lower case, which must still match the account.
  // The last two rows set skipTTL, so that age cannot be the reason for their refusal.
  it.each<{ name: string; entry: Partial<PerpsUserCacheEntry>; skipTTL?: boolean; isServed: boolean }>([
    { name: 'fresh', entry: { address: address.toLowerCase() }, isServed: true },
    {
      name: 'from before the clock was set back by an hour',
      entry: { timestamp: TEST_TIME + 60 * MINUTE },
      isServed: false,
    },
    { name: 'of two minutes ago', entry: { timestamp: TEST_TIME - 2 * MINUTE }, isServed: false },
    { name: 'old, for the first moment', entry: { timestamp: TEST_TIME - 2 * MINUTE }, skipTTL: true, isServed: true },
    { name: 'of another account', entry: { address: secondSampleAccount.address }, skipTTL: true, isServed: false },
    { name: 'of DEXs in another order', entry: { dexes: ['xyz', 'main'] }, skipTTL: true, isServed: false },
  ])('returns user data $name: $isServed', async ({ entry, skipTTL, isServed }) => {
    const { controller, infrastructure } = createController({}, flags);
    const kept = {
      address,
      positions: [],
      orders: [],
      accountState: null,
      timestamp: TEST_TIME,
      ...identity,
      ...entry,
    };
    // The entry goes through the disk format and not through the initial state, which tests
    // loading along with the checks. Writing it after the controller was created works because the
    // disk is read at the first cache read.
    await persistUserEntriesToDisk(infrastructure.diskCache, [{ providerNetworkKey: 'hyperliquid:mainnet', ...kept }]);
    expect(controller.getCachedUserDataForActiveProvider({ skipTTL }) !== null).toBe(isServed);
  });

  it('returns markets of the main DEX alone while HIP-3 is switched off', () => {
    // The end time matters: without sourceExpiresAt the DEXs of a market entry are not compared,
    // and the case would pass with any list.
    const entry = { data, timestamp: TEST_TIME, sourceExpiresAt: TEST_TIME + 1, hip3ConfigVersion: 1, dexes: ['main'] };
    const cachedMarketDataByProvider = { 'hyperliquid:mainnet': entry };
    const { controller } = createController({ cachedMarketDataByProvider }, { perpsHip3Enabled: false });
    expect(controller.getCachedMarketDataForActiveProvider()).toEqual(data);
  });

  it('is empty when the file on disk is damaged', () => {
    const { controller, disk } = createController();
    // Valid JSON with unusable content: one entry is null, the other lacks the address and all
    // data. Neither may make the read throw.
    disk.set(
      PERPS_DISK_CACHE_USER_DATA,
      '{"entries":[null,{"providerNetworkKey":"hyperliquid:mainnet","timestamp":1}]}',
    );
    // skipTTL is needed because the timestamp of 1 would otherwise exclude the entry by age,
    // hiding whether its missing fields are noticed.
    expect(controller.getCachedUserDataForActiveProvider({ skipTTL: true })).toBeNull();
  });
});

describe('region eligibility', () => {
  it('is checked only after monitoring has started, and always against the newest list', async () => {
    const { controller, root, wallet } = createController({}, { perpsGeoBlockedRegions: 'JP' });
    const getGeolocation = vi.spyOn(wallet, 'getGeolocation');
    // Before monitoring starts, even an explicit refresh must not ask for the location.
    await controller.refreshEligibility();
    expect(getGeolocation).not.toHaveBeenCalled();
    // A placeholder until the promise below hands over its resolve function. The case can then
    // change the list while the location is still being looked up.
    let answer = (_: string) => {};
    getGeolocation.mockReturnValueOnce(
      new Promise((resolve) => {
        answer = resolve;
      }),
    );
    controller.startEligibilityMonitoring();
    // Arrives while the check against the list with JP is waiting for its answer.
    root.publishAs(
      'RemoteFeatureFlagController:stateChange',
      { remoteFeatureFlags: { perpsGeoBlockedRegions: 'US' }, cacheTimestamp: 0 },
      [],
    );
    // US-NY is allowed by the old list and refused by the new one, so a result of false proves
    // that the new list was used.
    answer('US-NY');
    // Advances by no time at all; it just lets the waiting promise callbacks run.
    await clock.advance(0);
    expect(controller).toMatchObject({ state: { isEligible: false }, isRegionRefused: true });
    // With an unknown location the user counts as eligible, and the earlier refusal is withdrawn.
    getGeolocation.mockRejectedValueOnce(new Error('Nobody knows'));
    await controller.refreshEligibility();
    expect(controller).toMatchObject({ state: { isEligible: true }, isRegionRefused: false });
  });

  it('is known when a refresh ends, even if the list changed meanwhile', async () => {
    const { controller, root } = createController({}, { perpsGeoBlockedRegions: 'JP' });
    controller.startEligibilityMonitoring();
    // Left pending on purpose, so that the new list is published in the middle of the refresh.
    const refreshed = controller.refreshEligibility();
    const remoteFeatureFlags = { perpsGeoBlockedRegions: 'KR' };
    root.publishAs('RemoteFeatureFlagController:stateChange', { remoteFeatureFlags, cacheTimestamp: 0 }, []);
    await refreshed;
    // Read right after the refresh, without advancing the clock. A refresh that gave up because of
    // the new list and left the result to a later check would fail here. US-NY is on neither list,
    // so the answer is true.
    expect(controller.state.isEligible).toBe(true);
  });
});

describe('preferences', () => {
  it('drop only the order form after five minutes', async () => {
    const { controller } = createController();
    controller.saveOrderBookGrouping('ETH', 0.1);
    controller.savePendingTradeConfiguration('ETH', { amount: '10' });
    // The limit is inclusive: after exactly 300,000 ms the form is still there, and one
    // millisecond later it is gone.
    await clock.advance(300_000);
    expect(controller.getPendingTradeConfiguration('ETH')).toEqual({ amount: '10' });
    await clock.advance(1);
    expect(controller.getPendingTradeConfiguration('ETH')).toBeUndefined();
    // A leverage of 0 is stored but reads as no configuration. The state below also shows that the
    // grouping outlived the form and that saving the leverage did not overwrite it.
    controller.saveTradeConfiguration('ETH', 0);
    expect(controller.getTradeConfiguration('ETH')).toBeUndefined();
    expect(controller.state.tradeConfigurations.mainnet).toEqual({ ETH: { orderBookGrouping: 0.1, leverage: 0 } });
  });

  // Values end on a step of ten between 10 and 1,000: 3 is raised to 10, 205 becomes 210 and 5,000
  // is cut to 1,000. NaN is not stored, so the setting stays undefined.
  it.each([
    { bps: 3, kept: 10 },
    { bps: 205, kept: 210 },
    { bps: 5_000, kept: 1_000 },
    { bps: Number.NaN, kept: undefined },
  ])('store a slippage of $bps basis points as $kept', ({ bps, kept }) => {
    const { controller } = createController();
    controller.setMaxSlippage(bps);
    expect(controller.state.maxSlippageBps).toBe(kept);
  });

  // The stored value is a single string here, while the getter returns an object. A string without
  // a direction, such as 'volume', is read as descending.
  it.each([
    { stored: 'priceChange-asc', read: { optionId: 'priceChange', direction: 'asc' } },
    { stored: 'volume', read: { optionId: 'volume', direction: 'desc' } },
  ])('read the sort order "$stored" of older versions', ({ stored, read }) => {
    const { controller } = createController({ marketFilterPreferences: stored });
    expect(controller.getMarketFilterPreferences()).toEqual(read);
  });

  it('hold up to 100 watched markets without duplicates, and the last viewed markets', () => {
    // Fills the list exactly to its limit, from M0 to M99.
    const symbols = Array.from({ length: 100 }, (_, index) => `M${index}`);
    const { controller } = createController({ watchlistMarkets: { mainnet: symbols, testnet: [] } });
    // The result tells whether the market is watched after the call. ETH is turned away because
    // the list is full, M0 is removed and leaves 99, and then ETH fits as the hundredth.
    expect(controller.toggleWatchlistMarket('ETH')).toBe(false);
    expect(controller.toggleWatchlistMarket('M0')).toBe(false);
    expect(controller.toggleWatchlistMarket('ETH')).toBe(true);
    expect(controller.getWatchlistMarkets()).toHaveLength(100);
    // Viewing BTC again moves it to the front instead of adding it twice, so three views leave two
    // markets, the latest first.
    for (const symbol of ['BTC', 'ETH', 'BTC']) controller.recordMarketViewed(symbol);
    expect(controller.getRecentlyViewedMarkets()).toEqual(['BTC', 'ETH']);
  });

  it('report a payment token only when it changes', () => {
    const { controller, trackPerpsEvent } = createController();
    // Nothing was selected before, so choosing null changes nothing and must not be reported.
    controller.setSelectedPaymentToken(null);
    expect(trackPerpsEvent).not.toHaveBeenCalled();
    controller.setSelectedPaymentToken({ address: '0x1', chainId: '0x1', symbol: 'DAI' });
    expect(trackPerpsEvent).toHaveBeenCalledOnce();
  });
});
