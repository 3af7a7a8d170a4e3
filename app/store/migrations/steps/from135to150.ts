/*
 * Holds the state steps with the keys 135 to 150, written inline or handed over to helpers such as
 * `consolidateAssets` and `completeNfts`. A step gets the stored state as `root` and the
 * controllers' state as `bg`, and either edits them in place or, as step 135 does, returns a new
 * root. Two steps reach beyond the state: 136 reads text from an older storage instance and 138
 * deletes files. Where a second function is passed, it turns the caught error into the message for
 * that step.
 */
import { isRecord, toErrorMessage, tryParseJson } from '@nembra/primitives';
import { STORAGE_KEY_PREFIX } from '@nembra/storage-service';
import { IPFS_DEFAULT_GATEWAY_URL } from '~/constants/network';
import { FORMER_DEFAULT_IPFS_GATEWAY } from '~/platform/build-settings';
import { openFastStorage } from '~/platform/fast-storage';
import { fileStorage } from '~/platform/file-storage';
import { WALLET_HOME_ONBOARDING_STEPS_INITIAL } from '~/reducers/onboarding';
import { AppLogger } from '~/util/logger';
import { toStorageFileName } from '../../persistence';
import { completeAccounts } from './accounts';
import { consolidateAssets, correctAssets } from './assetsState';
import { defineMigration, recordAt, report, type Stored } from './defineMigration';
import { addNewNetwork } from './networks';
import { completeNfts, completeTransactions, keepOnlyContacts } from './records';

/** The place where a former library stored the marketing attribution. */
export const LEGACY_ATTRIBUTION = { instance: 'redux-persist-attribution', key: 'persist:attribution' };

export const from135to150 = {
  135: defineMigration(
    135,
    ({ root }) => {
      const { onboarding } = root;
      if (!isRecord(onboarding)) return root;
      const { walletHomeOnboardingStepsEligible: isEligible, walletHomeOnboardingSteps: steps } = onboarding;
      if (typeof isEligible === 'boolean' && isRecord(steps)) return root;
      // Each field is repaired on its own, so a sound one survives a damaged neighbour. With
      // eligibility `true` and no steps, the result keeps `true` and gets the initial steps. These
      // are spread into a new object so that the state doesn't share the constant.
      const initialised = {
        ...onboarding,
        walletHomeOnboardingStepsEligible: typeof isEligible === 'boolean' ? isEligible : false,
        walletHomeOnboardingSteps: isRecord(steps) ? steps : { ...WALLET_HOME_ONBOARDING_STEPS_INITIAL },
      };
      return { ...root, onboarding: initialised };
    },
    (error) => `Migration 135: Failed to initialize wallet home onboarding steps: ${toErrorMessage(error)}`,
  ),

  // The old data stays until the migrated state is on the disk.
  136: defineMigration(
    136,
    ({ root }) => {
      const { instance, key } = LEGACY_ATTRIBUTION;
      const legacy = parseLegacyAttributionState(openFastStorage(instance).get(key));
      // Attribution already in the state wins over the legacy one. A legacy record whose
      // `attribution` is null parses well but is passed over here, as there is nothing in it to
      // carry over.
      if (!recordAt(root, 'attribution')?.attribution && legacy?.attribution) root.attribution = legacy;
    },
    (error) => `Migration 136: Failed to migrate attribution from legacy storage: ${error}`,
  ),

  137: defineMigration(
    137,
    ({ root }) => {
      // The test is for the key and not for its value, so an existing value, null included, is
      // kept and a second run changes nothing.
      if (isRecord(root.banners) && !Object.hasOwn(root.banners, 'lastDismissedBrazeBanner')) {
        root.banners.lastDismissedBrazeBanner = null;
      }
    },
    (error) => `Migration 137: Failed to add lastDismissedBrazeBanner: ${error}`,
  ),

  138: defineMigration(
    138,
    async () => {
      const names = await fileStorage.list();
      AppLogger.log(`Migration #138: Before — total filesystem keys: ${names.length}`);
      // The names listed are those on the disk, so the prefix must go through the same conversion
      // as the names before the two can be compared.
      const orphans = names.filter((name) =>
        name.startsWith(toStorageFileName(`${STORAGE_KEY_PREFIX}TokenListController:`)),
      );
      if (orphans.length === 0) {
        AppLogger.log('Migration #138: No TokenListController filesystem keys found, nothing to delete');
        return;
      }
      AppLogger.log(`Migration #138: Deleting ${orphans.length} orphaned TokenListController key(s):`, orphans);
      // The removals run side by side. If one rejects, the step fails before the closing log line,
      // though removals already begun are not called back.
      await Promise.all(orphans.map((name) => fileStorage.remove(name)));
      // Computed from the first listing, without reading the directory again: 10 names with 3
      // orphans give 7.
      const restCount = names.length - orphans.length;
      AppLogger.log(
        `Migration #138: Deleted ${orphans.length} TokenListController key(s), ${restCount} filesystem key(s) remaining`,
      );
    },
    (error) => `Migration 138: Failed to delete TokenListController filesystem cache: ${error}`,
  ),

  139: defineMigration(
    139,
    consolidateAssets,
    (error) => `Migration 139: Failed to consolidate asset state: ${toErrorMessage(error)}`,
  ),

  142: defineMigration(142, (context) =>
    addNewNetwork(context, {
      chainId: '0x8f',
      name: 'Monad',
      nativeCurrency: 'MON',
      blockExplorerUrl: 'https://monadscan.com',
      client: 'monad-mainnet',
    }),
  ),

  143: defineMigration(143, ({ bg }) => {
    const assets = recordAt(bg, 'AssetsController');
    const currency = recordAt(bg, 'CurrencyRateController')?.currentCurrency;
    // Without a usable currency, `selectedCurrency` keeps whatever it held, rather than being
    // overwritten with an empty or missing value.
    if (assets && typeof currency === 'string' && currency !== '') assets.selectedCurrency = currency;
  }),

  144: defineMigration(144, completeTransactions),
  145: defineMigration(145, completeNfts),
  146: defineMigration(146, keepOnlyContacts),

  147: defineMigration(
    147,
    ({ bg }) => {
      // The whole controller entry becomes an empty object, so its other fields go too. A
      // controller without `delegations` is left as it is.
      if (Object.hasOwn(recordAt(bg, 'DelegationController') ?? {}, 'delegations')) bg.DelegationController = {};
    },
    (error) => `Migration 147: Failed to strip DelegationController delegations: ${toErrorMessage(error)}`,
  ),

  148: defineMigration(148, completeAccounts),

  149: defineMigration(149, ({ bg }) => {
    const controller = bg.PreferencesController;
    if (!isRecord(controller)) {
      return report(`Migration 149: Invalid PreferencesController state: '${typeof controller}'`);
    }
    // The first condition matters when no former gateway is set in the build: an equally unset
    // `ipfsGateway` would otherwise compare as equal and be replaced. Any other gateway stays.
    if (FORMER_DEFAULT_IPFS_GATEWAY && controller.ipfsGateway === FORMER_DEFAULT_IPFS_GATEWAY) {
      controller.ipfsGateway = IPFS_DEFAULT_GATEWAY_URL;
    }
  }),

  150: defineMigration(150, correctAssets),
};

/**
 * Wrapping the parsed value in an object lets `recordAt` check that it is a record before
 * `attribution` is read. `{"attribution":null}` gives a record holding null, and
 * `{"attribution":{"capturedAt":5}}` gives the attribution. With `"capturedAt":"5"` the result is
 * undefined, because the time must be a number. Other top-level fields of the text are dropped.
 */
export function parseLegacyAttributionState(text: string | undefined): { attribution: Stored | null } | undefined {
  const attribution = recordAt({ parsed: tryParseJson(text ?? '') }, 'parsed')?.attribution;
  if (attribution === null) return { attribution };
  return isRecord(attribution) && typeof attribution.capturedAt === 'number' ? { attribution } : undefined;
}
