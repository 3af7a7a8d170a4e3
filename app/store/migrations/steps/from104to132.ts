/*
 * Steps for versions 104 to 132 that repair, move or drop parts of the controller states and of
 * app slices such as `security`, `settings` and `onboarding`. Steps 106, 108 and 120 also use
 * storage outside this state. Order matters between 123 and 125: the first reads the identities
 * and the selected address that the second deletes. Errors need no handling here, since
 * `defineMigration` reports them and goes on with the partly changed state; some steps supply
 * their own text for that report.
 */
import { isRecord, ZERO_ADDRESS } from '@nembra/primitives';
import { openFastStorage } from '~/platform/fast-storage';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';
import { takeAccountsFromPreferences } from './accounts';
import {
  defineMigration,
  readPath,
  recordAt,
  recordsOf,
  removeFields,
  report,
  type Stored,
  toSafeJson,
} from './defineMigration';
import { replaceOrders } from './from85to102';
import { addFailoverUrlToNetworkConfiguration } from './networks';
import { enableSelectedNetwork } from './networkValidators';

export const TARGET_KEY = 'eip155:999';
export const VALUE_TO_SET = 'eip155:999/slip44:2457';

/** Chains whose currency is shown as "pathUSD". Its balances were read wrongly. */
const PATH_USD_CHAIN_IDS = ['0x1079', '0xa5bf'];

/**
 * A function, so that steps 112 and 128 each store their own object with the time of the run.
 */
const idleWithdrawal = () => ({ progress: 0, lastUpdated: Date.now(), activeWithdrawalId: null });

export const from104to132 = {
  104: defineMigration(
    104,
    ({ bg }) => {
      const controller = bg.PhishingController;
      if (isRecord(controller)) controller.urlScanCache = {};
      else report(`Migration 104: Invalid PhishingController state: '${toSafeJson(controller)}'`);
    },
    (error) => `Migration 104: cleaning PhishingController state failed with error: ${error}`,
  ),

  105: defineMigration(105, ({ bg }) => {
    if (isRecord(bg.RatesController)) delete bg.RatesController;
  }),

  106: defineMigration(
    106,
    () => {
      const database = openFastStorage('PPOMDB');
      if (database.keys().length > 0) database.clear();
    },
    (error) => `Migration 106: Failed to clean up PPOM storage: ${error}`,
  ),

  107: defineMigration(107, ({ root }) =>
    addFailoverUrlToNetworkConfiguration(root, '0x531', 107, 'SEI', 'QUICKNODE_SEI_URL'),
  ),

  108: defineMigration(
    108,
    async () => {
      const { AGREED, METRICS_OPT_IN, METRICS_OPT_IN_SOCIAL_LOGIN } = StorageKeyNames;
      const general = await KeyValueStorage.getItem(METRICS_OPT_IN);
      const social = await KeyValueStorage.getItem(METRICS_OPT_IN_SOCIAL_LOGIN);
      // Consent given at social login raises the general choice, but a refusal there does not
      // lower it. The old key is removed last: if the write throws, the social choice is still
      // stored.
      if (general !== AGREED && social === AGREED) await KeyValueStorage.setItem(METRICS_OPT_IN, AGREED);
      if (social) await KeyValueStorage.removeItem(METRICS_OPT_IN_SOCIAL_LOGIN);
    },
    (error) => `Migration 108: Failed to migrate Social Login Metrics Opt-In: ${error}`,
  ),

  109: defineMigration(109, ({ root }) =>
    addFailoverUrlToNetworkConfiguration(root, '0x8f', 109, 'Monad', 'QUICKNODE_MONAD_URL'),
  ),

  111: defineMigration(111, enableSelectedNetwork),

  112: defineMigration(
    112,
    ({ bg }) => {
      const controller = recordAt(bg, 'PerpsController');
      if (!controller || !Array.isArray(controller.withdrawalRequests)) return;
      // Drops entries that are 'pending' or 'bridging', have no status or are not objects, and
      // keeps those with another status.
      controller.withdrawalRequests = controller.withdrawalRequests.filter(
        (request) =>
          isRecord(request) && 'status' in request && !['pending', 'bridging'].includes(String(request.status)),
      );
      if (Object.hasOwn(controller, 'withdrawalProgress')) controller.withdrawalProgress = idleWithdrawal();
    },
    (error) => `Migration 112: Failed to clear stuck pending withdrawal requests: ${error}`,
  ),

  115: defineMigration(115, ({ bg }) => {
    const controller = bg.TokenListController;
    if (!Object.hasOwn(bg, 'TokenListController')) {
      return report('Migration 115: Invalid TokenListController state: missing TokenListController');
    }
    if (isRecord(controller)) delete controller.preventPollingOnNetworkRestart;
    else report(`Migration 115: Invalid TokenListController state: '${typeof controller}'`);
  }),

  116: defineMigration(116, ({ bg }) => {
    const controller = recordAt(bg, 'RampsController');
    const region = controller?.userRegion;
    // A region stored as text is cleared; a wrapper is replaced by its `data`. Without a
    // controller, `region` is undefined and neither branch runs, which is why `!` holds.
    if (typeof region === 'string') controller!.userRegion = null;
    else if (isRecord(region) && Object.hasOwn(region, 'data')) controller!.userRegion = region.data;
  }),

  120: defineMigration(
    120,
    async ({ root }) => {
      const security = root.security as Stored;
      if (security.allowLoginWithRememberMe) {
        security.osAuthEnabled = false;
        return;
      }
      const biometry = await KeyValueStorage.getItem(StorageKeyNames.BIOMETRY_CHOICE_DISABLED);
      const passcode = await KeyValueStorage.getItem(StorageKeyNames.PASSCODE_DISABLED);
      const { TRUE } = StorageKeyNames;
      // True if just one of the two is disabled: biometry stored as disabled and no passcode value
      // gives true, while both or neither give false.
      security.osAuthEnabled = (biometry === TRUE && !passcode) || (passcode === TRUE && !biometry);
    },
    (error) => `Migration 120: Failed to migrate osAuthEnabled: ${error}`,
  ),

  121: defineMigration(121, ({ root, bg }) => {
    if (!checkNetworkEnablementState(root, 121)) return;
    // `!` holds because the check above returns true only if this record exists.
    const identifiers = recordAt(bg, 'NetworkEnablementController', 'nativeAssetIdentifiers')!;
    // Corrects an existing entry; an absent one is not added.
    if (Object.hasOwn(identifiers, TARGET_KEY)) identifiers[TARGET_KEY] = VALUE_TO_SET;
  }),

  122: defineMigration(122, ({ bg }) => {
    const controller = bg.TokensController;
    if (!Object.hasOwn(bg, 'TokensController')) return;
    if (!isRecord(controller)) {
      return report(`Migration 122: TokensController state is not an object: ${typeof controller}`);
    }
    for (const lists of [controller.allTokens, controller.allDetectedTokens]) {
      // Both lists go from chain id to account to tokens, so this flattens two levels and yields
      // the stored token objects themselves, which the loop then changes.
      const tokens = recordsOf(lists).flatMap(([, byAccount]) => Object.values(byAccount).flatMap(recordsOf));
      for (const [, token] of tokens) {
        // '18' becomes 18; text that does not start with a number gives NaN and thus 0. Numbers
        // are left alone.
        if (typeof token.decimals === 'string') token.decimals = Number.parseInt(token.decimals, 10) || 0;
      }
    }
  }),

  123: defineMigration(123, takeAccountsFromPreferences),

  124: defineMigration(124, ({ root }) =>
    removeFields(
      recordAt(root, 'card'),
      'cache',
      'priorityTokensByAddress',
      'lastFetchedByAddress',
      'authenticatedPriorityToken',
      'authenticatedPriorityTokenLastFetched',
    ),
  ),

  125: defineMigration(125, ({ bg }) => {
    const controller = bg.PreferencesController;
    if (!isRecord(controller)) {
      return report(`Migration 125: Invalid PreferencesController state: '${typeof controller}'`);
    }
    // Step 123 has already read the identities and the selected address; deleting them before it
    // would leave it nothing to copy.
    removeFields(controller, 'smartAccountOptInForAccounts', 'identities', 'selectedAddress', 'lostIdentities');
  }),

  126: defineMigration(126, ({ root }) => {
    const { settings } = root;
    if (!isRecord(settings)) {
      return report(`FATAL ERROR: Migration 126: Invalid Settings state error: '${typeof settings}'`);
    }
    if (settings.searchEngine === 'Google') settings.searchEngine = 'Brave';
  }),

  127: defineMigration(127, ({ bg }) => removeFields(bg, 'SwapsController')),

  128: defineMigration(
    128,
    ({ bg }) => {
      const controller = recordAt(bg, 'PerpsController');
      const idle: Stored = {
        withdrawalRequests: [],
        depositRequests: [],
        withdrawalProgress: idleWithdrawal(),
        withdrawInProgress: false,
        depositInProgress: false,
      };
      for (const [field, value] of Object.entries(idle)) {
        // Resets fields that are present and adds none, so the stored shape does not grow.
        if (controller && Object.hasOwn(controller, field)) controller[field] = value;
      }
    },
    (error) => `Migration 128: Failed to clear transaction request queues: ${error}`,
  ),

  129: defineMigration(129, ({ bg }) => {
    if (!isRecord(bg.MoxelsRegistry)) return;
    bg.MoxelRegistryController = bg.MoxelsRegistry;
    delete bg.MoxelsRegistry;
  }),

  130: defineMigration(
    130,
    (context) =>
      replaceOrders(context, (order) => {
        // A deposit order with id 'a' and `data.id` 'b' gets the id 'b'. Other orders, also
        // deposits without a text in `data.id`, are handed back unchanged.
        const id = readPath(order, ['data', 'id']);
        return order.provider === 'DEPOSIT' && typeof id === 'string' && order.id !== id ? { ...order, id } : order;
      }),
    (error) => `Migration 130: Failed to align deposit fiat order ids with data.id: ${error}`,
  ),

  131: defineMigration(
    131,
    ({ root, bg }) => {
      const connection = recordAt(bg, 'SeedlessOnboardingController')?.authConnection;
      const onboarding = recordAt(root, 'onboarding');
      if (!onboarding || typeof connection !== 'string' || connection === '') return;
      // The mark is the stored connection itself, not a flag, so a reader can tell which
      // connection was used.
      onboarding.pendingSocialLoginMarketingConsentBackfill = connection;
    },
    (error) => `Migration 131: Failed to mark pending social login marketing consent backfill: ${error}`,
  ),

  132: defineMigration(132, ({ bg }) => {
    for (const [, byChain] of recordsOf(recordAt(bg, 'TokenBalancesController')?.tokenBalances)) {
      for (const chainId of PATH_USD_CHAIN_IDS) {
        const balances = recordAt(byChain, chainId);
        // Balances are kept by account, chain and token address. This resets an existing entry for
        // the zero address; balances of other tokens on the chain stay.
        if (balances && Object.hasOwn(balances, ZERO_ADDRESS)) balances[ZERO_ADDRESS] = '0x0';
      }
    }
  }),
};

/** Whether the stored list of coins can be read. Without one, the wallet gets the present list. */
export function checkNetworkEnablementState(state: unknown, version: number): boolean {
  const controller = readPath(state, ['engine', 'backgroundState', 'NetworkEnablementController']);
  // An absent controller gives false without a report, unlike one with a wrong shape.
  if (controller === undefined) return false;
  if (recordAt(controller, 'nativeAssetIdentifiers')) return true;
  report(`Migration ${version}: Invalid NetworkEnablementController state: '${toSafeJson(controller)}'`);
  return false;
}
