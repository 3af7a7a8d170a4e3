import type { NotificationPreferences } from '@nembra/authenticated-user-storage';
import { BaseController, createProjectLogger } from '@nembra/controller-host';
import { type KeyringControllerState, KeyringTypes } from '@nembra/keyring-controller';
import { safeToChecksumAddress } from '@nembra/primitives';
import { buildFreshPreferences, isWantedInApp } from './preferences';
import { processAndFilterNotifications, safeProcessNotification, sortNotifications } from './records/processing';
import { type ProcessedNotification, type RawNotification, TRIGGER_TYPES, type TriggerType } from './records/types';
import {
  fetchApiNotifications,
  fetchFeatureAnnouncements,
  getNotificationsApiConfigCached,
  markNotificationsAsRead,
  type ServiceEnvironment,
} from './services/requests';
import type {
  EnableOptions,
  MarkableNotification,
  NotificationServicesControllerMessenger,
  NotificationServicesControllerMethods,
  NotificationServicesControllerState,
  NotificationServicesEnvironment,
} from './types';

const log = createProjectLogger('notification-services-controller');

export const ACCOUNTS_UPDATE_DEBOUNCE_TIME_MS = 1000;

/** Notifications that no service stores. */
const LOCALLY_PERSISTED_TYPES: readonly TriggerType[] = [TRIGGER_TYPES.MOXEL];
/** A Moxel could create any number of them. */
const MOST_LOCAL_NOTIFICATIONS = 100;
const MOST_READ_IDS = 1000;

export const defaultState: NotificationServicesControllerState = {
  isCheckingAccountsPresence: false,
  isFeatureAnnouncementsEnabled: false,
  isFetchingNembraNotifications: false,
  isNembraNotificationsFeatureSeen: false,
  isNotificationServicesEnabled: false,
  isUpdatingNembraNotifications: false,
  isUpdatingNembraNotificationsAccount: [],
  nembraNotificationsList: [],
  nembraNotificationsReadList: [],
  subscriptionAccountsSeen: [],
  isPushSwitchedOff: false,
};

const kept = { persist: true, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: true };
const passing = { ...kept, persist: false };
// Notifications show who pays whom.
const personal = { ...kept, includeInStateLogs: false, includeInDebugSnapshot: false };
const metadata = {
  isCheckingAccountsPresence: passing,
  isFeatureAnnouncementsEnabled: kept,
  isFetchingNembraNotifications: passing,
  isNembraNotificationsFeatureSeen: kept,
  isNotificationServicesEnabled: kept,
  isUpdatingNembraNotifications: passing,
  isUpdatingNembraNotificationsAccount: { ...personal, persist: false },
  nembraNotificationsList: personal,
  nembraNotificationsReadList: personal,
  subscriptionAccountsSeen: personal,
  isPushSwitchedOff: kept,
};

type LoadingFlag = 'isCheckingAccountsPresence' | 'isFetchingNembraNotifications' | 'isUpdatingNembraNotifications';
type AccountEntry = { address: string; enabled: boolean };

/** Keeps the list of notifications and the notification settings, and manages which accounts notify the user. */
export class NotificationServicesController
  extends BaseController<
    'NotificationServicesController',
    NotificationServicesControllerState,
    NotificationServicesControllerMessenger
  >
  implements NotificationServicesControllerMethods
{
  readonly #env: NotificationServicesEnvironment;
  /** The number of running operations for each flag, so that the first one to end does not clear it for the others. */
  readonly #busy: Record<LoadingFlag, number> = {
    isCheckingAccountsPresence: 0,
    isFetchingNembraNotifications: 0,
    isUpdatingNembraNotifications: 0,
  };
  #isUnlocked = false;
  #isSetup = false;
  /** Counts how often notifications were switched off: an earlier operation must not switch them on again. */
  #endings = 0;
  /** Counts the removed wallets: data of one must not reach the next. */
  #removedWallets = 0;
  #accountsTimer: ReturnType<typeof setTimeout> | undefined;
  #refresh: Promise<void> | undefined;
  #isRefreshQueued = false;
  #fetchCount = 0;
  /** The latest fetch whose result is in the list. */
  #answeredFetch = 0;

  constructor({
    messenger,
    state,
    env,
  }: {
    messenger: NotificationServicesControllerMessenger;
    state?: Partial<NotificationServicesControllerState>;
    env: NotificationServicesEnvironment;
  }) {
    super({ name: 'NotificationServicesController', metadata, messenger, state: { ...defaultState, ...state } });
    this.#env = env;
    messenger.registerMethodActionHandlers(this, [
      'enablePushNotifications',
      'disablePushNotifications',
      'renewPushRegistration',
      'checkAccountsPresence',
      'setFeatureAnnouncementsEnabled',
      'createOnChainTriggers',
      'enableNembraNotifications',
      'disableNotificationServices',
      'enableAccounts',
      'disableAccounts',
      'deleteNotificationById',
      'markNembraNotificationsAsRead',
      'updateNembraNotificationsList',
      'fetchAndUpdateNembraNotifications',
    ]);
  }

  /** Starts to follow the keyrings and the pushes. Call it once, when both controllers exist. */
  init(): void {
    this.#isUnlocked = this.messenger.call('KeyringController:getState').isUnlocked;
    this.messenger.subscribe('KeyringController:unlock', () => {
      this.#isUnlocked = true;
      this.#prepare();
    });
    this.messenger.subscribe('KeyringController:lock', () => {
      this.#isUnlocked = false;
    });
    this.#prepare();
    let previousCount = countAccounts(this.messenger.call('KeyringController:getState'));
    this.messenger.subscribe(
      'KeyringController:stateChange',
      (count: number) => {
        clearTimeout(this.#accountsTimer);
        this.#accountsTimer = setTimeout(() => {
          const hasChanged = count !== previousCount;
          previousCount = count;
          if (hasChanged) void this.#followAccounts();
        }, ACCOUNTS_UPDATE_DEBOUNCE_TIME_MS);
      },
      countAccounts,
    );
    this.messenger.subscribe('NotificationServicesPushController:onNewNotifications', () => this.#refreshSoon());
  }

  override destroy(): void {
    clearTimeout(this.#accountsTimer);
    super.destroy();
  }

  /**
   * Resets the state when the wallet is removed, and removes the phone's push registration if the back end is
   * reachable.
   */
  async clearState(): Promise<void> {
    clearTimeout(this.#accountsTimer);
    this.#isSetup = false;
    this.#endings += 1;
    this.#removedWallets += 1;
    this.update(() => ({ ...defaultState }));
    this.messenger.publish('NotificationServicesController:notificationsListUpdated', []);
    await this.messenger.call('NotificationServicesPushController:disablePushNotifications');
  }

  async enablePushNotifications(): Promise<void> {
    this.#setPushSwitchedOff(false);
    try {
      await this.#registerPush();
    } catch (error) {
      log('Push was not registered', error);
    }
  }

  async disablePushNotifications(): Promise<void> {
    this.#setPushSwitchedOff(true);
    this.#isSetup = false;
    this.#unregisterPush();
  }

  async renewPushRegistration(): Promise<void> {
    this.#isSetup = false;
    await this.#setUpPush();
  }

  async checkAccountsPresence(addresses: string[]): Promise<Record<string, boolean>> {
    return this.#whileBusy('isCheckingAccountsPresence', async () => {
      try {
        const enabled = new Set(listEnabledAddresses(await this.#readPreferences()).map(toLower));
        return Object.fromEntries(addresses.map((address) => [address, enabled.has(toLower(address))]));
      } catch (error) {
        log('Failed to check accounts presence', error);
        throw error;
      }
    });
  }

  setFeatureAnnouncementsEnabled(enabled: boolean): void {
    try {
      this.update((state) => {
        state.isFeatureAnnouncementsEnabled = enabled;
      });
    } catch (error) {
      log('Unable to toggle feature announcements', error);
      throw new Error('Unable to toggle feature announcements');
    }
  }

  async createOnChainTriggers(options: EnableOptions = {}): Promise<void> {
    const { registerPushNotifications = true } = options;
    const endings = this.#endings;
    await this.#whileBusy('isUpdatingNembraNotifications', async () => {
      try {
        const token = await this.#getBearerToken();
        if (endings !== this.#endings) return;
        const preferences = await this.#createPreferences(token, options);
        if (endings !== this.#endings) return;
        const wasEnabled = this.state.isNotificationServicesEnabled;
        // False means only that the phone refuses pushes for now: the user may allow them later in its settings.
        if (registerPushNotifications) {
          this.#setPushSwitchedOff(false);
          this.#linkPhone(preferences).then(() => {
            this.#isSetup = endings === this.#endings;
          }, ignore);
        }
        if (wasEnabled) return;
        this.update((state) => {
          state.isNotificationServicesEnabled = true;
          state.isFeatureAnnouncementsEnabled = true;
          state.isNembraNotificationsFeatureSeen = true;
        });
      } catch (error) {
        log('Failed to create On Chain triggers', error);
        throw new Error('Failed to create On Chain triggers');
      }
    });
  }

  async enableNembraNotifications(options: EnableOptions = {}): Promise<void> {
    const endings = this.#endings;
    await this.#whileBusy('isUpdatingNembraNotifications', async () => {
      try {
        if (!this.messenger.call('AuthenticationController:isSignedIn')) {
          await this.messenger.call('AuthenticationController:performSignIn');
        }
        if (endings === this.#endings) await this.createOnChainTriggers(options);
      } catch (error) {
        log('Unable to enable notifications', error);
        throw new Error('Unable to enable notifications');
      }
    });
  }

  async disableNotificationServices(): Promise<void> {
    await this.#whileBusy('isUpdatingNembraNotifications', async () => {
      this.#isSetup = false;
      this.#endings += 1;
      this.#unregisterPush();
      this.update((state) => {
        state.isNotificationServicesEnabled = false;
        state.isFeatureAnnouncementsEnabled = false;
        state.nembraNotificationsList = state.nembraNotificationsList.filter(isLocal);
      });
    });
  }

  async enableAccounts(addresses: string[]): Promise<void> {
    await this.#whileUpdatingAccounts(addresses, async () => {
      try {
        await this.#switchAccounts(addresses, true);
        await this.messenger.call('NotificationServicesPushController:addPushNotificationLinks', addresses);
      } catch (error) {
        log('Failed to update OnChain triggers', error);
        throw new Error('Failed to update OnChain triggers');
      }
    });
  }

  async disableAccounts(addresses: string[]): Promise<void> {
    await this.#whileUpdatingAccounts(addresses, async () => {
      try {
        await this.#switchAccounts(addresses, false);
        await this.messenger.call('NotificationServicesPushController:deletePushNotificationLinks', addresses);
      } catch {
        throw new Error('Failed to delete OnChain triggers');
      }
    });
  }

  async deleteNotificationById(id: string): Promise<void> {
    const found = this.state.nembraNotificationsList.find((notification) => notification.id === id);
    if (!found) throw new Error('The notification to be deleted does not exist.');
    if (!isLocal(found)) {
      throw new Error(
        `The notification type of "${found.type}" is not locally persisted, only the following types can use this function: ${LOCALLY_PERSISTED_TYPES.join(', ')}.`,
      );
    }
    this.update((state) => {
      state.nembraNotificationsList = state.nembraNotificationsList.filter((notification) => notification.id !== id);
    });
  }

  async markNembraNotificationsAsRead(notifications: MarkableNotification[]): Promise<void> {
    const unread = notifications.filter(({ isRead }) => !isRead);
    const idsOf = (isWanted: (type: TriggerType) => boolean) =>
      unread.filter(({ type }) => isWanted(type)).map(({ id }) => id);
    const isKeptHere = (type: TriggerType) => type === TRIGGER_TYPES.FEATURES_ANNOUNCEMENT || isLocal({ type });
    const localIds = idsOf(isKeptHere);
    const apiIds = idsOf((type) => !isKeptHere(type));
    const marked = new Set(localIds);
    try {
      const token = apiIds.length > 0 && (await this.messenger.call('AuthenticationController:getBearerToken'));
      if (token) {
        try {
          await markNotificationsAsRead(token, apiIds, this.#notificationsApi);
          for (const id of apiIds) marked.add(id);
        } catch (error) {
          log('Unable to mark onchain notifications as read', error);
        }
      }
    } catch (error) {
      log('Something failed when marking notifications as read', error);
    }
    this.update((state) => {
      const readIds = [...new Set([...state.nembraNotificationsReadList, ...localIds])];
      state.nembraNotificationsReadList = readIds.slice(-MOST_READ_IDS);
      for (const notification of state.nembraNotificationsList) {
        if (!marked.has(notification.id)) continue;
        notification.isRead = true;
        if (notification.type === TRIGGER_TYPES.MOXEL) notification.readDate = new Date().toISOString();
      }
    });
    this.messenger.publish(
      'NotificationServicesController:markNotificationsAsRead',
      this.state.nembraNotificationsList,
    );
  }

  async updateNembraNotificationsList(raw: RawNotification): Promise<void> {
    const has = (id: string | undefined) => this.state.nembraNotificationsList.some((listed) => listed.id === id);
    if (has(raw.id)) return;
    const processed = safeProcessNotification(raw);
    if (!processed || has(processed.id)) return;
    this.update((state) => {
      const list = [processed, ...state.nembraNotificationsList];
      const surplus = new Set(list.filter(isLocal).slice(MOST_LOCAL_NOTIFICATIONS));
      state.nembraNotificationsList = list.filter((notification) => !surplus.has(notification));
    });
    this.messenger.publish(
      'NotificationServicesController:notificationsListUpdated',
      this.state.nembraNotificationsList,
    );
  }

  async fetchAndUpdateNembraNotifications(): Promise<void> {
    if (!this.state.isNotificationServicesEnabled) return;
    const endings = this.#endings;
    const fetchNumber = ++this.#fetchCount;
    await this.#whileBusy('isFetchingNembraNotifications', async () => {
      const [api, announcements] = await Promise.allSettled([this.#fetchApiRecords(), this.#fetchAnnouncements()]);
      // Notifications were switched off meanwhile.
      if (endings !== this.#endings) return;
      // A later fetch has answered first. This older result would remove new notifications, and nothing would load
      // them again.
      if (fetchNumber < this.#answeredFetch) return;
      this.#replaceEntries([
        { isOwn: ({ type }) => type !== TRIGGER_TYPES.FEATURES_ANNOUNCEMENT && !isLocal({ type }), outcome: api },
        { isOwn: ({ type }) => type === TRIGGER_TYPES.FEATURES_ANNOUNCEMENT, outcome: announcements },
      ]);
      const failure = [api, announcements].find((outcome) => outcome.status === 'rejected');
      if (failure) throw failure.reason;
      this.#answeredFetch = fetchNumber;
    });
  }

  /**
   * Replaces the entries of each source that has answered. A failed source keeps its old entries, and those of Moxels
   * always stay.
   */
  #replaceEntries(
    sources: {
      isOwn(listed: { type: TriggerType }): boolean;
      outcome: PromiseSettledResult<RawNotification[]>;
    }[],
  ): void {
    const { nembraNotificationsList: old, nembraNotificationsReadList: readIds } = this.state;
    // The service may have answered before it was told that a notification was read.
    const readBefore = new Set(old.filter(({ isRead }) => isRead).map(({ id }) => id));
    const fromSources = sources.flatMap(({ isOwn, outcome }) => {
      if (outcome.status === 'rejected') return old.filter(isOwn);
      const processed = processAndFilterNotifications(outcome.value, readIds);
      return processed.map((one) => (readBefore.has(one.id) ? { ...one, isRead: true } : one));
    });
    const byId = new Map<string, ProcessedNotification>();
    for (const one of [...old.filter(isLocal), ...fromSources]) if (!byId.has(one.id)) byId.set(one.id, one);
    this.update((state) => {
      state.nembraNotificationsList = sortNotifications([...byId.values()]);
    });
  }

  async #fetchApiRecords(): Promise<RawNotification[]> {
    const token = await this.#getBearerToken();
    const [records, preferences] = await Promise.all([
      fetchApiNotifications(token, this.#notificationsApi),
      this.#readPreferences(),
    ]);
    return records.filter((record) => isWantedInApp(record, preferences));
  }

  async #fetchAnnouncements(): Promise<RawNotification[]> {
    const { accessToken, spaceId } = this.#env.featureAnnouncements;
    if (!this.state.isFeatureAnnouncementsEnabled || !accessToken || !spaceId) return [];
    const { contentUrl: url, fetchFunction, featureAnnouncements, locale } = this.#env;
    return fetchFeatureAnnouncements({ ...featureAnnouncements, locale: locale() }, { url, fetchFunction });
  }

  get #notificationsApi(): ServiceEnvironment {
    return { url: this.#env.notificationsUrl, fetchFunction: this.#env.fetchFunction };
  }

  /** Runs one fetch at a time. Any number of pushes during it cause only one more. */
  #refreshSoon(): void {
    if (this.#refresh) {
      this.#isRefreshQueued = true;
      return;
    }
    this.#refresh = this.fetchAndUpdateNembraNotifications()
      .catch((error) => log('The list could not be refreshed', error))
      .then(() => {
        this.#refresh = undefined;
        if (!this.#isRefreshQueued) return;
        this.#isRefreshQueued = false;
        this.#refreshSoon();
      });
  }

  /** Runs at the start and after each unlock. */
  #prepare(): void {
    if (this.#isUnlocked) void this.#followAccounts();
    void this.#setUpPush();
  }

  async #setUpPush(): Promise<void> {
    const { isNotificationServicesEnabled, isPushSwitchedOff } = this.state;
    if (!isNotificationServicesEnabled || isPushSwitchedOff) {
      // Repeats a removal of the push registration that has failed; otherwise this does nothing.
      await this.messenger.call('NotificationServicesPushController:disablePushNotifications').catch(ignore);
      return;
    }
    if (this.#isSetup) return;
    try {
      if (!this.#isUnlocked) throw new Error('Keyring is locked');
      await this.#registerPush();
    } catch {
      await this.messenger.call('NotificationServicesPushController:subscribeToPushNotifications').catch(ignore);
    }
  }

  async #registerPush(): Promise<void> {
    const preferences = await this.#readPreferences();
    const { isNotificationServicesEnabled, isPushSwitchedOff } = this.state;
    if (!isNotificationServicesEnabled || isPushSwitchedOff) return;
    await this.#linkPhone(preferences);
    this.#isSetup = true;
  }

  /**
   * A registration keeps the phone's existing links, so links to accounts that were switched off on another phone are
   * removed.
   */
  async #linkPhone(preferences: NotificationPreferences | null): Promise<void> {
    const addresses = listEnabledAddresses(preferences);
    await this.messenger.call('NotificationServicesPushController:enablePushNotifications', addresses);
    const isOff = ({ enabled }: AccountEntry) => !enabled;
    if (!preferences?.walletActivity.accounts.some(isOff)) return;
    // The registration may have taken long, and the user may have switched an account on meanwhile.
    const others = (await this.#readPreferences())?.walletActivity.accounts.filter(isOff) ?? [];
    if (others.length === 0) return;
    await this.messenger.call(
      'NotificationServicesPushController:deletePushNotificationLinks',
      others.map(({ address }) => address),
    );
  }

  /**
   * Switches notifications on for new accounts and off for removed ones. After a failure, the accounts are handled
   * again at the next unlock.
   */
  async #followAccounts(): Promise<void> {
    if (!this.state.isNotificationServicesEnabled) return;
    const { accountsAdded, accountsRemoved, takeBack } = this.#listAccounts();
    await Promise.all([
      accountsAdded.length > 0 &&
        this.enableAccounts(accountsAdded).catch(() =>
          takeBack((seen) => seen.filter((address) => !accountsAdded.includes(address))),
        ),
      accountsRemoved.length > 0 &&
        this.disableAccounts(accountsRemoved).catch(() =>
          takeBack((seen) => [...new Set([...seen, ...accountsRemoved])]),
        ),
    ]);
  }

  /** `takeBack` changes the list of handled accounts again, unless the wallet was removed meanwhile. */
  #listAccounts() {
    const { keyrings } = this.messenger.call('KeyringController:getState');
    // What arrives in the money account goes on into its vault. The user would hear of dollars "sent" without them.
    const listed = keyrings
      .filter(({ type }) => type !== KeyringTypes.money)
      .flatMap((keyring) => keyring.accounts.flatMap((one) => safeToChecksumAddress(one) ?? []));
    const accounts = [...new Set<string>(listed)];
    const removedWallets = this.#removedWallets;
    const takeBack = (change: (seen: string[]) => string[]) => {
      if (removedWallets === this.#removedWallets) this.#changeSeen(change);
    };
    // A locked wallet lists no accounts, but they are not removed.
    const seen = accounts.length > 0 ? this.state.subscriptionAccountsSeen : [];
    if (accounts.length > 0) this.#changeSeen(() => accounts);
    return {
      accountsAdded: accounts.filter((address) => !seen.includes(address)),
      accountsRemoved: seen.filter((address) => !accounts.includes(address)),
      accounts,
      takeBack,
    };
  }

  #changeSeen(change: (seen: string[]) => string[]): void {
    this.update((state) => {
      state.subscriptionAccountsSeen = change(state.subscriptionAccountsSeen);
    });
  }

  /**
   * Returns the user's preferences, and creates them only if there are none. New accounts are added. Accounts that
   * have left the wallet meanwhile are switched off, since no screen shows a switch for them.
   */
  async #createPreferences(
    token: string,
    { hasMarketingConsent = false, productAnnouncementEnabled = false }: EnableOptions,
  ): Promise<NotificationPreferences> {
    const { accounts, accountsRemoved, takeBack } = this.#listAccounts();
    let result: NotificationPreferences | undefined;
    await this.#changePreferences(async (existing) => {
      if (!existing) {
        const entries = await this.#buildWalletActivityAccountsFromTriggerConfig(token, accounts);
        result = buildFreshPreferences(entries, hasMarketingConsent, productAnnouncementEnabled);
        return result;
      }
      const known = new Set(existing.walletActivity.accounts.map(({ address }) => toLower(address)));
      const changes = [
        ...accounts.filter((address) => !known.has(toLower(address))).map(toEnabled),
        ...accountsRemoved.map((address) => ({ address, enabled: false })),
      ];
      result = mergeAccounts(existing, changes);
      return changes.length > 0 ? result : undefined;
    }).catch((error) => {
      takeBack((seen) => [...new Set([...seen, ...accountsRemoved])]);
      throw error;
    });
    if (!result) throw new Error('The preferences were not read');
    return result;
  }

  async #buildWalletActivityAccountsFromTriggerConfig(token: string, accounts: string[]): Promise<AccountEntry[]> {
    const switches = await getNotificationsApiConfigCached(token, accounts, this.#notificationsApi);
    const enabled = new Set(switches.filter((entry) => entry.enabled).map(({ address }) => toLower(address)));
    const isEnabled = (address: string) => enabled.has(toLower(address));
    if (!accounts.some(isEnabled)) return accounts.map(toEnabled);
    return accounts.map((address) => ({ address, enabled: isEnabled(address) }));
  }

  async #switchAccounts(addresses: string[], enabled: boolean): Promise<void> {
    await this.#getBearerToken();
    if (addresses.length === 0) return;
    let wasRead = false;
    try {
      await this.#changePreferences((preferences) => {
        wasRead = true;
        if (preferences)
          return mergeAccounts(
            preferences,
            addresses.map((address) => ({ address, enabled })),
          );
        log('Preferences blob not yet initialized; run `createOnChainTriggers` first.');
        return undefined;
      });
    } catch (error) {
      if (!wasRead) log('Failed to get notification preferences. Re-initializing them instead.', error);
      throw error;
    }
  }

  #changePreferences(
    change: (
      preferences: NotificationPreferences | null,
    ) => NotificationPreferences | undefined | Promise<NotificationPreferences | undefined>,
  ): Promise<void> {
    const { platform } = this.#env.featureAnnouncements;
    const removedWallets = this.#removedWallets;
    const changeOwn: typeof change = async (preferences) => {
      const changed = await change(preferences);
      if (removedWallets !== this.#removedWallets) throw new Error('The wallet was removed meanwhile');
      return changed;
    };
    return this.messenger.call('AuthenticatedUserStorageService:changeNotificationPreferences', changeOwn, platform);
  }

  #readPreferences(): Promise<NotificationPreferences | null> {
    return this.messenger.call('AuthenticatedUserStorageService:getNotificationPreferences');
  }

  async #getBearerToken(): Promise<string> {
    const token = await this.messenger.call('AuthenticationController:getBearerToken');
    if (!token) throw new Error('Unable to get a bearer token');
    return token;
  }

  /**
   * The switch does not wait for the network: the push controller stores the removal and repeats it until it
   * succeeds.
   */
  #unregisterPush(): void {
    this.messenger.call('NotificationServicesPushController:disablePushNotifications').catch(ignore);
  }

  #setPushSwitchedOff(isSwitchedOff: boolean): void {
    this.update((state) => {
      state.isPushSwitchedOff = isSwitchedOff;
    });
  }

  async #whileBusy<Result>(flag: LoadingFlag, work: () => Promise<Result>): Promise<Result> {
    const change = (by: number) => {
      this.#busy[flag] += by;
      this.update((state) => {
        state[flag] = this.#busy[flag] > 0;
      });
    };
    change(1);
    try {
      return await work();
    } finally {
      change(-1);
    }
  }

  async #whileUpdatingAccounts(addresses: string[], work: () => Promise<void>): Promise<void> {
    this.update((state) => {
      state.isUpdatingNembraNotificationsAccount.push(...addresses);
    });
    try {
      await work();
    } finally {
      this.update((state) => {
        // Another change of the same account may still be running.
        for (const address of addresses) {
          const index = state.isUpdatingNembraNotificationsAccount.indexOf(address);
          if (index >= 0) state.isUpdatingNembraNotificationsAccount.splice(index, 1);
        }
      });
    }
  }
}

const ignore = () => undefined;
const toLower = (address: string) => address.toLowerCase();
const toEnabled = (address: string): AccountEntry => ({ address, enabled: true });
const isLocal = ({ type }: { type: TriggerType }) => LOCALLY_PERSISTED_TYPES.includes(type);

const countAccounts = ({ keyrings }: KeyringControllerState) =>
  keyrings.reduce((count, { accounts }) => count + accounts.length, 0);

const listEnabledAddresses = (preferences: NotificationPreferences | null) =>
  (preferences?.walletActivity.accounts ?? []).filter(({ enabled }) => enabled).map(({ address }) => address);

/** Known addresses keep their position; new ones are added at the end. */
function mergeAccounts(preferences: NotificationPreferences, changes: AccountEntry[]): NotificationPreferences {
  const { walletActivity } = preferences;
  const lower = (entry: AccountEntry) => ({ ...entry, address: toLower(entry.address) });
  const entries = [...walletActivity.accounts, ...changes].map(lower);
  const accounts = [...new Map(entries.map((entry) => [entry.address, entry])).values()];
  return { ...preferences, walletActivity: { ...walletActivity, accounts } };
}
