/*
 * Takes stored state through the steps with the keys 66 to 84 that are present, mostly by
 * removing, resetting or renaming fields of single controllers. Tokens and site permissions are
 * left to helpers, and the token helper is run by both 66 and 67. The inline steps edit the given
 * state directly, except 79, which changes a deep copy and returns it as the new root.
 */
import {
  BlockExplorerUrl,
  BuiltInNetworkName,
  ChainId,
  NetworkNickname,
  NetworksTicker,
} from '@nembra/network-controller';
import { isObject, isRecord, RpcEndpointType } from '@nembra/primitives';
import { BUILT_IN_CUSTOM_NETWORKS_RPC } from '~/constants/network';
import { PRICE_API_CURRENCIES } from '~/constants/primaryCurrency';
import { defineMigration, recordAt, recordsOf, removeFields, report, toSafeJson } from './defineMigration';
import { joinSitePermissions, nameSitesByOrigin } from './sitePermissions';
import { fileTokensByChain } from './tokens';

export const from62to84 = {
  66: defineMigration(66, fileTokensByChain),
  67: defineMigration(67, fileTokensByChain),

  69: defineMigration(69, ({ bg }) => {
    const controller = bg.CurrencyRateController;
    if (!isObject(controller)) return report(`Migration: Invalid CurrencyController state type '${typeof controller}'`);
    if (!Object.hasOwn(controller, 'currentCurrency')) return;
    // Compared exactly, so a stored currency that differs from an offered one only in letter case
    // is also replaced by `'usd'`. A controller without the field is not given one.
    const isOffered = PRICE_API_CURRENCIES.some((currency) => currency === controller.currentCurrency);
    if (!isOffered) controller.currentCurrency = 'usd';
  }),

  70: defineMigration(
    70,
    ({ root }) => void delete root.staking,
    (error) => `Migration 070: removing staking key failed with error: ${error}`,
  ),

  72: defineMigration(
    72,
    ({ bg }) => {
      const networks = recordAt(bg, 'NetworkController', 'networkConfigurationsByChainId');
      const name = BuiltInNetworkName.MegaETHTestnet;
      if (!networks) return;
      // Replaces an existing entry for this chain as a whole, including endpoints the user may
      // have added to it. The key and `chainId` must be the same id, and both default indexes are
      // 0 because each list holds a single item.
      networks[ChainId[name]] = {
        chainId: ChainId[name],
        name: NetworkNickname[name],
        nativeCurrency: NetworksTicker[name],
        blockExplorerUrls: [BlockExplorerUrl[name]],
        defaultBlockExplorerUrlIndex: 0,
        defaultRpcEndpointIndex: 0,
        rpcEndpoints: [
          {
            failoverUrls: [],
            networkClientId: name,
            type: RpcEndpointType.Custom,
            url: BUILT_IN_CUSTOM_NETWORKS_RPC.MEGAETH_TESTNET,
          },
        ],
      };
    },
    (error) => `Migration 072: Adding MegaETH Testnet failed with error: ${error}`,
  ),

  74: defineMigration(74, ({ bg }) => {
    // Only these fields go; the controllers and their other fields stay.
    removeFields(recordAt(bg, 'TokensController'), 'tokens', 'detectedTokens', 'ignoredTokens');
    removeFields(recordAt(bg, 'AccountTrackerController'), 'accounts');
    removeFields(recordAt(bg, 'TokenListController'), 'tokenList');
  }),

  75: defineMigration(75, nameSitesByOrigin),
  76: defineMigration(76, joinSitePermissions),

  77: defineMigration(77, ({ bg }) => removeFields(recordAt(bg, 'KeyringController'), 'keyringsMetadata')),

  78: defineMigration(
    78,
    ({ bg }) => {
      const controller = bg.PhishingController;
      // The two belong together: keeping the old fetch time beside an empty list would suggest
      // that the lists had already been loaded.
      if (isRecord(controller)) Object.assign(controller, { phishingLists: [], stalelistLastFetched: 0 });
      else report(`Migration 078: Invalid PhishingController state: '${toSafeJson(controller)}'`);
    },
    (error) => `Migration 078: cleaning PhishingController state failed with error: ${error}`,
  ),

  79: defineMigration(79, ({ root }) => {
    // All changes go to the copy, so the early exits below leave the given root untouched. The
    // copy must be returned, or the changes are lost.
    const copy = structuredClone(root);
    const controller = recordAt(copy, 'engine', 'backgroundState')?.PermissionController;
    if (!isRecord(controller)) return report(`Migration 79: typeof state.PermissionController is ${typeof controller}`);
    if (!isRecord(controller.subjects)) {
      return report(`Migration 79: typeof state.PermissionController.subjects is ${typeof controller.subjects}`);
    }
    for (const [, subject] of recordsOf(controller.subjects)) {
      const { caveats } = recordAt(subject, 'permissions', 'endowment:caip25') ?? {};
      // `recordsOf` yields pairs of key and record, hence the `[1]`. Only the first caveat of this
      // type is used; with no permission or no such caveat the value is undefined and the subject
      // is skipped.
      const value = recordsOf(caveats).find(([, { type }]) => type === 'authorizedScopes')?.[1].value;
      // Properties already present are kept, so a second run adds nothing.
      if (isRecord(value) && !Object.hasOwn(value, 'sessionProperties')) value.sessionProperties = {};
    }
    return copy;
  }),

  80: defineMigration(80, ({ bg }) => {
    const controller = bg.UserStorageController;
    if (!isRecord(controller)) {
      return report(`FATAL ERROR: Migration 80: Invalid UserStorageController state error: '${typeof controller}'`);
    }
    const renamed = {
      isProfileSyncingEnabled: 'isBackupAndSyncEnabled',
      isProfileSyncingUpdateLoading: 'isBackupAndSyncUpdateLoading',
    };
    for (const [from, to] of Object.entries(renamed)) {
      // Tests for the key and not the value, because a stored `false` must move too:
      // `isProfileSyncingEnabled: false` becomes `isBackupAndSyncEnabled: false`. A value already
      // under the new name is overwritten.
      if (!Object.hasOwn(controller, from)) continue;
      controller[to] = controller[from];
      delete controller[from];
    }
  }),
};
