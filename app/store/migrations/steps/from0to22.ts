/*
 * Steps that bring stored state from the oldest versions up to 22. They build on each other, so a
 * field is read under the name it has at that point: step 5 splits the assets controller, step 12
 * renames the collectibles part, and step 14 turns the `provider` that steps 2 and 3 repair into
 * the `providerConfig` that step 15 reads. Step 13 returns a new root object; the others change
 * the given state in place.
 */
import { isRecord, isSafeChainId, isSameHex } from '@nembra/primitives';
import { BuildConstants } from '~/constants/BuildConstants';
import { GOERLI, IPFS_DEFAULT_GATEWAY_URL, NetworksChainId, RETIRED_IPFS_GATEWAYS } from '~/constants/network';
import { sharedPreferences } from '~/platform/shared-preferences';
import { getAllNetworks } from '~/util/networks';
import { StorageKeyNames } from '~/util/storage';
import { defineMigration, recordAt, recordsOf, removeFields, renameField, type Stored } from './defineMigration';

/** A chain id as versions before 29 stored it. */
export const decimalStringMigrations = /^[1-9]\d*$/;

// In these versions, chain ids are decimal. Sites have permissions from step 13 on.
export const from0to22 = {
  0: defineMigration(0, ({ bg }) => {
    const controller = recordAt(bg, 'AddressBookController');
    const contacts = recordAt(controller, 'addressBook');
    if (!controller || !contacts) return;
    const addressBook: Record<string, Stored> = {};
    for (const [address, contact] of recordsOf(contacts)) {
      // A contact without a chain id goes to chain 1. A contact stored as '0xab' with chain id 3
      // ends up under `addressBook['3']['0xab']`.
      const chainId = String(contact.chainId ?? 1);
      addressBook[chainId] = { ...addressBook[chainId], [address]: contact };
    }
    controller.addressBook = addressBook;
  }),

  1: defineMigration(1, ({ bg }) => {
    for (const [, token] of recordsOf(recordAt(bg, 'TokensController')?.tokens)) {
      const isSai = typeof token.address === 'string' && isSameHex(token.address, BuildConstants.SAI_ADDRESS);
      if (token.symbol === 'DAI' && isSai) token.symbol = 'SAI';
    }
  }),

  2: defineMigration(2, ({ bg }) => {
    const controller = recordAt(bg, 'NetworkController');
    const provider = recordAt(controller, 'provider');
    if (!controller || !provider) return;
    const isBuiltIn = getAllNetworks().includes(String(provider.type));
    // Base 10 reads '137' as 137 but stops at the 'x' of '0x1' and gives 0. The check applies to
    // networks that are not built in.
    if (!isBuiltIn && !isSafeChainId(Number.parseInt(String(provider.chainId), 10))) {
      controller.provider = { ticker: 'ETH', type: GOERLI };
    }
  }),

  3: defineMigration(3, ({ bg }) => {
    const controller = recordAt(bg, 'NetworkController');
    const provider = recordAt(controller, 'provider');
    if (!controller || !provider) return;
    const type = String(provider.type);
    // An own-property test, since a type such as 'toString' would otherwise find an inherited
    // member.
    const known = Object.hasOwn(NetworksChainId, type) ? NetworksChainId[type] : undefined;
    const chainId = typeof provider.chainId === 'string' ? provider.chainId : '';
    // A built-in network gets the id of its type, whatever was stored. Any other must have a plain
    // decimal id: '137' can pass, while '0x89', '0137' and a missing id lead to the fallback.
    if (known) controller.provider = { ...provider, chainId: known };
    else if (!decimalStringMigrations.test(chainId) || !isSafeChainId(Number(chainId))) {
      controller.provider = { ticker: 'ETH', type: GOERLI, chainId: NetworksChainId[GOERLI] };
    }
  }),

  5: defineMigration(5, ({ bg }) => {
    const assets = recordAt(bg, 'AssetsController');
    if (!assets) return;
    const { allTokens, ignoredTokens, allCollectibles, allCollectibleContracts, ignoredCollectibles } = assets;
    bg.TokensController = { allTokens, ignoredTokens };
    bg.CollectiblesController = { allCollectibles, allCollectibleContracts, ignoredCollectibles };
    // The name `AssetsController` is used again by a later controller with other fields, and
    // `ensureAssetsController` would keep these old ones.
    delete bg.AssetsController;
  }),

  6: defineMigration(6, ({ root }) => {
    const analytics = recordAt(root, 'analytics');
    if (!analytics) return;
    // Anything but a stored `true` counts as refusal.
    const consent = analytics.enabled === true ? StorageKeyNames.AGREED : StorageKeyNames.DENIED;
    // Not awaited: writes keep their order, and step 50 reads after them.
    sharedPreferences.write(StorageKeyNames.METRICS_OPT_IN, consent).catch(() => undefined);
    // A failed write is ignored here, as above, so it cannot surface as an unhandled rejection.
    sharedPreferences.write(StorageKeyNames.ONBOARDING_WIZARD, StorageKeyNames.EXPLORED).catch(() => undefined);
  }),

  9: setPreferences(9, { useStaticTokenList: true }),
  10: setPreferences(10, { useCollectibleDetection: false, openSeaEnabled: false }),
  11: setPreferences(11, { useTokenDetection: true }),

  12: defineMigration(12, ({ bg }) => {
    const collectibles = recordAt(bg, 'CollectiblesController');
    if (collectibles) {
      const { allCollectibles, allCollectibleContracts, ignoredCollectibles, ...rest } = collectibles;
      bg.NftController = {
        ...rest,
        allNfts: allCollectibles,
        allNftContracts: allCollectibleContracts,
        ignoredNfts: ignoredCollectibles,
      };
      delete bg.CollectiblesController;
    }
    renameField(bg, 'CollectibleDetectionController', 'NftDetectionController');
    const preferences = recordAt(bg, 'PreferencesController');
    // Not done with `renameField`, which skips falsy values: step 10 sets this field to false, and
    // that must carry over.
    if (!preferences || !Object.hasOwn(preferences, 'useCollectibleDetection')) return;
    preferences.useNftDetection = preferences.useCollectibleDetection;
    delete preferences.useCollectibleDetection;
  }),

  13: defineMigration(13, ({ root, bg }) => {
    const hosts = Object.keys(recordAt(root, 'privacy', 'approvedHosts') ?? {});
    // Existing permissions win: nothing is built from the host list then.
    if (recordAt(bg, 'PermissionController')?.subjects || hosts.length === 0) return undefined;
    const address = recordAt(bg, 'PreferencesController')?.selectedAddress;
    const now = Date.now();
    const subjects = hosts.map((host, index) => {
      // The index makes the times differ and keeps the order of hosts: at 1000, three hosts get
      // 1000, 999 and 998.
      const caveat = { type: 'restrictReturnedAccounts', value: [{ address, lastUsed: now - index }] };
      const permission = {
        id: crypto.randomUUID(),
        parentCapability: 'eth_accounts',
        invoker: host,
        caveats: [caveat],
        date: now,
      };
      return [host, { origin: host, permissions: { eth_accounts: permission } }];
    });
    bg.PermissionController = { subjects: Object.fromEntries(subjects) };
    return { ...root };
  }),

  14: defineMigration(14, ({ bg }) => {
    // The empty object stands in for an absent controller, as `renameField` needs a record; what
    // is done to it is lost.
    renameField(recordAt(bg, 'NetworkController') ?? {}, 'provider', 'providerConfig');
  }),

  15: defineMigration(15, ({ bg }) => {
    const controller = recordAt(bg, 'NetworkController');
    if (!controller || !['4', '3', '42'].includes(String(recordAt(controller, 'providerConfig')?.chainId))) return;
    controller.providerConfig = { chainId: NetworksChainId[GOERLI], ticker: 'GoerliETH', type: GOERLI };
  }),

  16: defineMigration(16, ({ bg }) => {
    renameField(recordAt(bg, 'NetworkController') ?? {}, 'properties', 'networkDetails');
  }),

  17: defineMigration(17, ({ root }) => {
    const slice = recordAt(root, 'networkOnboarded');
    if (slice?.networkOnboardedState) slice.networkOnboardedState = {};
  }),

  18: defineMigration(18, ({ bg }) => {
    removeFields(recordAt(bg, 'TokensController'), 'suggestedAssets');
  }),

  19: defineMigration(19, ({ root }) => {
    removeFields(root, 'recents');
  }),

  20: defineMigration(20, ({ bg }) => {
    const controller = recordAt(bg, 'NetworkController');
    const preferences = recordAt(bg, 'PreferencesController');
    // Without a network controller the list stays in the preferences, since it has no place to go.
    if (!controller || !preferences?.frequentRpcList) return;
    // The keys of the old list are dropped and each network gets a random one. A chain id of 137
    // becomes '137'.
    controller.networkConfigurations = Object.fromEntries(
      recordsOf(preferences.frequentRpcList).map(([, network]) => [
        crypto.randomUUID(),
        { ...network, chainId: String(network.chainId) },
      ]),
    );
    delete preferences.frequentRpcList;
  }),

  21: defineMigration(21, ({ bg }) => {
    const preferences = recordAt(bg, 'PreferencesController');
    if (preferences && RETIRED_IPFS_GATEWAYS.includes(String(preferences.ipfsGateway)))
      preferences.ipfsGateway = IPFS_DEFAULT_GATEWAY_URL;
  }),

  22: defineMigration(22, ({ root, bg }) => {
    const preferences = recordAt(bg, 'PreferencesController');
    if (preferences?.openSeaEnabled === true) {
      preferences.displayNftMedia = true;
      delete preferences.openSeaEnabled;
    }
    removeFields(recordAt(root, 'user'), 'nftDetectionDismissed');
  }),
};

/**
 * Makes a step that sets preferences. The given values replace stored ones, and a missing
 * controller is created with just these values.
 */
function setPreferences(version: number, values: Stored) {
  return defineMigration(version, ({ bg }) => {
    const preferences = isRecord(bg.PreferencesController) ? bg.PreferencesController : {};
    bg.PreferencesController = { ...preferences, ...values };
  });
}
