/*
 * Carries stored state through the steps with the keys 85 to 102. Some steps edit controllers in
 * place, while others, such as 93 and 102, build a new root and return it, leaving the given one
 * as it was. Steps 93 and 99 also use the key-value storage, the first to copy a flag into the
 * state and the second to delete a key. The functions at the end serve these steps: `dropAlert`
 * builds 90 and 91, and the other two do the work of 102.
 */
import { isSolanaChainId } from '@nembra/bridge-controller';
import { isRecord } from '@nembra/primitives';
import { DepositOrderType } from '~/constants/deposit';
import { userInitialState } from '~/reducers/user';
import { AppLogger } from '~/util/logger';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';
import {
  defineMigration,
  readPath,
  recordAt,
  removeFields,
  report,
  type StepContext,
  type Stored,
  toSafeJson,
} from './defineMigration';
import { DEPOSIT_CRYPTO_CURRENCIES, DEPOSIT_PAYMENT_METHODS } from './depositOrders';

export const from85to102 = {
  85: defineMigration(
    85,
    ({ bg }) => {
      const controller = recordAt(bg, 'UserStorageController');
      // Overwrites both settings, a stored `false` included.
      if (controller) Object.assign(controller, { isBackupAndSyncEnabled: true, isAccountSyncingEnabled: true });
      else report('Migration 85: UserStorageController not found in state');
    },
    (error) =>
      `Migration 85: set isBackupAndSyncEnabled and isAccountSyncingEnabled to true for all users failed with error: ${error}`,
  ),

  86: defineMigration(
    86,
    ({ root }) => {
      if (!isRecord(root.security)) {
        return report(`Migration 86: Invalid security state: '${toSafeJson(root.security)}'`);
      }
      removeFields(
        root.security,
        'automaticSecurityChecksEnabled',
        'hasUserSelectedAutomaticSecurityCheckOption',
        'isAutomaticSecurityChecksModalOpen',
      );
    },
    (error) => `Migration 86: cleaning security state failed with error: ${error}`,
  ),

  87: defineMigration(
    87,
    ({ bg }) => {
      // A key that is present counts, whatever its value, so existing onboarding state is never
      // replaced.
      if (Object.hasOwn(bg, 'SeedlessOnboardingController')) return;
      bg.SeedlessOnboardingController = { socialBackupsMetadata: [] };
    },
    (error) => `Migration 87: Adding Seedless Onboarding default state failed with error: ${error}`,
  ),

  88: defineMigration(88, ({ bg }) => {
    const controller = bg.PreferencesController;
    if (!isRecord(controller)) {
      return report(`Migration 88: Invalid PreferencesController state: '${typeof controller}'`);
    }
    // Only an explicit `true` is turned off; an unset option stays unset.
    if (controller.smartAccountOptIn === true) controller.smartAccountOptIn = false;
  }),

  90: dropAlert(90),
  91: dropAlert(91),

  92: defineMigration(92, ({ bg }) => {
    const controller = bg.SmartTransactionsController;
    // A missing controller is normal and ends the step silently; only a present value of the wrong
    // type is reported.
    if (!controller) return;
    if (!isRecord(controller)) {
      return report(`Migration 92: Invalid SmartTransactionsController state: '${typeof controller}'`);
    }
    const state = recordAt(controller, 'smartTransactionsState');
    if (!isRecord(state?.smartTransactions)) return;
    // Empties just this map; other fields of `smartTransactionsState` stay.
    state.smartTransactions = {};
    AppLogger.log('Migration 92: Wiped all smart transactions from state');
  }),

  93: defineMigration(93, async ({ root }) => {
    // Builds the new root for both outcomes below. A valid user keeps its other fields, while a
    // missing or malformed one starts from the initial user state.
    const setExistingUser = (existingUser: boolean) => ({
      ...root,
      user: { ...(isRecord(root.user) ? root.user : userInitialState), existingUser },
    });
    try {
      // Only the stored text equal to `StorageKeyNames.TRUE` counts as yes; a missing key gives
      // `false`.
      const existingUser = (await KeyValueStorage.getItem(StorageKeyNames.EXISTING_USER)) === StorageKeyNames.TRUE;
      if (!isRecord(root.user)) {
        report(`Migration 93: User state is missing or invalid. Expected object, got: ${typeof root.user}`);
      }
      return setExistingUser(existingUser);
    } catch (error) {
      // A failed read does not fail the step: the error is logged and the user counts as new, so
      // `existingUser` is a boolean in either case.
      AppLogger.error(error);
      return setExistingUser(false);
    }
  }),

  95: defineMigration(
    95,
    ({ bg }) => {
      const controller = recordAt(bg, 'PerpsController');
      const isFirstTime = controller?.isFirstTimeUser;
      // A value already converted is an object and is passed over, so the step can run twice.
      // Otherwise `true` becomes `{ testnet: true, mainnet: true }`. A boolean here also proves
      // that the controller exists, which the assertion on the next line relies on.
      if (typeof isFirstTime !== 'boolean') return;
      controller!.isFirstTimeUser = { testnet: isFirstTime, mainnet: isFirstTime };
    },
    (error) => `Migration 95: Failed to convert PerpsController isFirstTimeUser: ${error}`,
  ),

  99: defineMigration(
    99,
    () => KeyValueStorage.removeItem('SOLANA_FEATURE_MODAL_SHOWN'),
    (error) => `Migration 99: Failed to remove SOLANA_FEATURE_MODAL_SHOWN from Storage. Error: ${error}`,
  ),

  100: defineMigration(
    100,
    ({ bg }) => {
      const history = recordAt(bg, 'BridgeStatusController', 'txHistory');
      // `Object.entries` takes a snapshot, so adding and deleting keys inside the loop does not
      // disturb it.
      for (const [key, item] of Object.entries(history ?? {})) {
        // The chain in the status comes first; the one in the quote serves when the status has
        // none.
        const chainId = readPath(item, ['status', 'srcChain', 'chainId']) ?? readPath(item, ['quote', 'srcChainId']);
        const hash = readPath(item, ['status', 'srcChain', 'txHash']);
        // An entry already filed under its hash must be skipped: the lines below would write it
        // and then delete it under the same key.
        if (!isRecord(item) || typeof hash !== 'string' || hash === '' || hash === key) continue;
        if (!isSolanaChainId(chainId as string)) continue;
        // An item under `'a1'` with the hash `'5xY'` moves to `'5xY'`, gets `txMetaId` `'5xY'`,
        // and disappears from `'a1'`.
        history![hash] = { ...item, txMetaId: hash };
        delete history![key];
      }
    },
    (error) =>
      `Migration 100: Failed to update bridge txHistory for solana to use txHash as key and txMetaId. Error: ${error}`,
  ),

  101: defineMigration(101, ({ bg }) => {
    const controller = bg.UserStorageController;
    if (!isRecord(controller)) {
      return report(`FATAL ERROR: Migration 101: Invalid UserStorageController state error: '${typeof controller}'`);
    }
    removeFields(
      controller,
      'hasAccountSyncingSyncedAtLeastOnce',
      'isAccountSyncingReadyToBeDispatched',
      'isAccountSyncingInProgress',
    );
  }),

  102: defineMigration(
    102,
    (context) =>
      replaceOrders(context, (order) => {
        const { data } = order;
        if (order.orderType !== DepositOrderType.Deposit || !isRecord(data)) return order;
        const cryptoCurrency = findReplacement(DEPOSIT_CRYPTO_CURRENCIES, data.cryptoCurrency);
        const paymentMethod = findReplacement(DEPOSIT_PAYMENT_METHODS, data.paymentMethod);
        // With nothing to replace, the same order object is returned, so `forceUpdate` is set only
        // on orders that change.
        if (!cryptoCurrency && !paymentMethod) return order;
        // The spread order lets a replacement win over the old value. If only the payment method
        // is found in its table, the currency stays as it was.
        const replaced = {
          ...data,
          ...(cryptoCurrency && { cryptoCurrency }),
          ...(paymentMethod && { paymentMethod }),
        };
        return { ...order, data: replaced, forceUpdate: true };
      }),
    (error) => `Migration 102: Failed to migrate deposit order data: ${error}`,
  ),
};

/** Returns a new root with every purchase and sale changed; undefined if there is no list of orders. */
export function replaceOrders({ root }: StepContext, change: (order: Stored) => Stored): Stored | undefined {
  const { fiatOrders } = root;
  if (!isRecord(fiatOrders) || !Array.isArray(fiatOrders.orders)) return undefined;
  // Entries that are not records pass through unchanged, so the list keeps its length and order.
  const orders = fiatOrders.orders.map((order) => (isRecord(order) ? change(order) : order));
  return { ...root, fiatOrders: { ...fiatOrders, orders } };
}

/**
 * Two steps share this body, with `version` supplying both the number and the message. Once
 * `alert` is gone, a further run returns the same root. The rest copy removes the key without
 * changing the given root.
 */
function dropAlert(version: number) {
  return defineMigration(
    version,
    ({ root }) => {
      if (!Object.hasOwn(root, 'alert')) return root;
      const { alert, ...rest } = root;
      return rest;
    },
    (error) => `Migration 0${version}: Failed to remove alert state from persisted data: ${error}`,
  );
}

/**
 * Finds the entry for a plain name. Data already replaced by an object is not a string and gives
 * undefined, so it is left alone. The own-key test keeps inherited names such as `'toString'` from
 * passing as entries.
 */
function findReplacement<Entry>(table: Readonly<Record<string, Entry>>, name: unknown): Entry | undefined {
  return typeof name === 'string' && Object.hasOwn(table, name) ? table[name] : undefined;
}
