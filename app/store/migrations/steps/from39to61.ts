/*
 * Carries stored state through the steps with the keys 39 to 61 and moves loose key-value data out
 * of two older storages. The state steps check their controller first, and most of them report an
 * unexpected shape and leave it alone. Steps 49 and 50 work on storage instead, entry by entry,
 * writing a value to its new place before removing the old one. The order of the steps counts: 51
 * still needs the `providerConfig` that 53 deletes.
 */
import { isRecord } from '@nembra/primitives';
import { FORMER_IPFS_GATEWAY, IPFS_GATEWAY_IN_ITS_PLACE } from '~/constants/network';
import { fastStorage } from '~/platform/fast-storage';
import { olderStorage } from '~/platform/older-storage';
import { sharedPreferences } from '~/platform/shared-preferences';
import { KeyValueStorage } from '~/util/storage';
import { defineMigration, recordAt, recordsOf, removeFields, renameField, report, toSafeJson } from './defineMigration';
import { groupNetworksByChain, selectNetworkClient } from './networks';

/** The storage that step 49 fills. */
export const storage = fastStorage;

export const DEFAULT_NOTIFICATION_SERVICES_CONTROLLER = {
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
};

/**
 * Whether a key holds stored state, the root included. Such data is removed only after the migrated state is on the
 * disk.
 */
export const isKeyOfState = (key: string) => key.startsWith('persist:');

export const from39to61 = {
  39: defineMigration(39, ({ bg }) => {
    const controller = bg.TransactionController;
    if (!isRecord(controller)) {
      return report(`Migration 39: Invalid TransactionController state: '${toSafeJson(controller)}'`);
    }
    if (!Array.isArray(controller.transactions)) {
      const type = typeof controller;
      return report(`Migration 39: Missing transactions property from TransactionController: '${type}'`);
    }
    for (const [, transaction] of recordsOf(controller.transactions)) {
      renameField(transaction, 'rawTransaction', 'rawTx');
      renameField(transaction, 'transactionHash', 'hash');
      renameField(transaction, 'transaction', 'txParams');
    }
  }),

  40: defineMigration(40, ({ bg }) => {
    const controller = bg.PermissionController;
    if (!isRecord(controller)) {
      return report(`Migration 40: Invalid PermissionController state error: '${toSafeJson(controller)}'`);
    }
    for (const [, subject] of recordsOf(controller.subjects)) {
      for (const [, caveat] of recordsOf(recordAt(subject, 'permissions', 'eth_accounts')?.caveats)) {
        // A caveat whose value is not a list is left as it is.
        if (!Array.isArray(caveat.value)) continue;
        // Reduces each account to its address: `[{ address: '0xa', lastUsed: 1 }]` becomes
        // `['0xa']`.
        caveat.value = recordsOf(caveat.value).map(([, { address }]) => address);
      }
    }
  }),

  41: defineMigration(41, ({ bg }) => {
    const controller = bg.TokenBalancesController;
    // Only the balances are emptied; other fields of the controller stay.
    if (isRecord(controller)) controller.contractBalances = {};
    else report(`FATAL ERROR: Migration 41: Invalid TokenBalancesController state error: '${toSafeJson(controller)}'`);
  }),

  45: defineMigration(45, ({ bg }) => {
    const controller = bg.GasFeeController;
    if (isRecord(controller)) controller.nonRPCGasFeeApisDisabled = false;
    else report(`FATAL ERROR: Migration 45: Invalid GasFeeController state error: '${toSafeJson(controller)}'`);
  }),

  48: defineMigration(48, ({ bg }) => {
    const controller = bg.TokenRatesController;
    if (isRecord(controller)) removeFields(controller, 'contractExchangeRates', 'contractExchangeRatesByChainId');
    else report(`FATAL ERROR: Migration 48: Invalid TokenRatesController state error: '${typeof controller}'`);
  }),

  49: defineMigration(49, async () => {
    // If the keys can't be listed, the list counts as empty: the step ends normally and nothing is
    // moved.
    const keys = await olderStorage.keys().catch((): string[] => []);
    for (const key of keys.filter((it) => !isKeyOfState(it))) {
      // Caught for each key, so one that fails is reported and the remaining keys are still moved.
      try {
        const value = await olderStorage.read(key);
        // The write must come before the removal: if it throws, the removal is skipped and the old
        // entry survives. A key without a value is not copied, but it is still removed.
        if (value !== undefined) storage.set(key, value);
        await olderStorage.remove(key);
      } catch (error) {
        report(`Failed to migrate key "${key}" from the older storage to the fast one. Error: ${error}`);
      }
    }
  }),

  50: defineMigration(50, async () => {
    // A failed read counts as no preferences at all, so nothing is copied or removed.
    const values = await sharedPreferences.readAll().catch(() => ({}));
    for (const [key, value] of Object.entries(values)) {
      try {
        // Awaited before the removal, so that a failed write leaves the entry in the preferences.
        // The error is reported and the loop goes on with the next key.
        await KeyValueStorage.setItem(key, value);
        await sharedPreferences.remove(key);
      } catch (error) {
        report(
          `Migration 50: Failed to migrate key "${key}" from the preferences to the fast storage. Error: ${error}`,
        );
      }
    }
  }),

  51: defineMigration(51, ({ bg }) => {
    const controller = bg.NetworkController;
    if (!isRecord(controller)) {
      return report(`FATAL ERROR: Migration 51: Invalid NetworkController state error: '${typeof controller}'`);
    }
    const { networkConfigurations, providerConfig } = controller;
    if (!isRecord(networkConfigurations)) {
      const json = toSafeJson(networkConfigurations);
      return report(`FATAL ERROR: Migration 51: NetworkController networkConfigurations not found: '${json}'`);
    }
    if (!isRecord(providerConfig)) {
      return report(`FATAL ERROR: Migration 51: providerConfig not found: '${toSafeJson(providerConfig)}'`);
    }
    // The provider configuration holds a ticker of its own, so it is handled along with the stored
    // networks.
    for (const network of [...recordsOf(networkConfigurations).map(([, it]) => it), providerConfig]) {
      // Both the chain and the old ticker must match. On chain `0x89`, `'MATIC'` becomes `'POL'`,
      // but a custom ticker there stays, as does `'MATIC'` on another chain.
      if (network.chainId === '0x89' && network.ticker === 'MATIC') network.ticker = 'POL';
    }
  }),

  52: defineMigration(52, selectNetworkClient),

  53: defineMigration(53, ({ bg }) => {
    const controller = bg.NetworkController;
    if (isRecord(controller)) delete controller.providerConfig;
    else report(`FATAL ERROR: Migration 53: Invalid NetworkController state error: '${typeof controller}'`);
  }),

  54: defineMigration(54, ({ bg }) => {
    const controller = bg.TokensController;
    if (!isRecord(controller)) {
      return report(`FATAL ERROR: Migration 54: Invalid TokensController state error: '${typeof controller}'`);
    }
    for (const [, token] of recordsOf(controller.tokens)) {
      // Tokens without the old field are skipped and so don't get `hasBalanceError` either.
      if (!Object.hasOwn(token, 'balanceError')) continue;
      // Keeps only whether there was an error: null or undefined gives `false`, anything else
      // `true`. It must be read before the old field is deleted.
      token.hasBalanceError = token.balanceError !== null && token.balanceError !== undefined;
      delete token.balanceError;
    }
  }),

  55: defineMigration(55, groupNetworksByChain),

  56: defineMigration(56, ({ bg }) => {
    const controller = bg.PreferencesController;
    if (!isRecord(controller)) {
      return report(`FATAL ERROR: Migration 56: Invalid PreferencesController state error: '${typeof controller}'`);
    }
    // Only the exact former gateway is exchanged; a gateway chosen otherwise is kept.
    if (controller.ipfsGateway === FORMER_IPFS_GATEWAY) controller.ipfsGateway = IPFS_GATEWAY_IN_ITS_PLACE;
  }),

  57: defineMigration(57, selectNetworkClient),

  58: defineMigration(58, ({ root }) => {
    // Replaces whatever search engine was stored; the other settings stay.
    if (isRecord(root.settings)) root.settings.searchEngine = 'Google';
    else report(`FATAL ERROR: Migration 58: Invalid Settings state error: '${typeof root.settings}'`);
  }),

  60: defineMigration(60, ({ bg }) => {
    // An existing record is kept without filling in fields it lacks; a missing or malformed one is
    // replaced by the defaults.
    if (isRecord(bg.NotificationServicesController)) return;
    // Cloned because the defaults contain arrays: sharing them would let later changes to the
    // state reach the exported constant.
    bg.NotificationServicesController = structuredClone(DEFAULT_NOTIFICATION_SERVICES_CONTROLLER);
  }),

  61: defineMigration(61, ({ root }) => {
    delete root.featureFlags;
  }),
};
