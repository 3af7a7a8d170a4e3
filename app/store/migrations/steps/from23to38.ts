/*
 * Brings older stored state forward through the steps with the keys 23 to 38, mostly by reshaping
 * single controllers in place. Several steps derive new data from a neighbour: contacts are
 * refiled by the chains that NetworkController knows, and the submit history combines transactions
 * with network settings. Later steps build on earlier ones, as step 37 moves the `networkId` that
 * step 24 writes. Unexpected shapes are mostly reported and the step then ends or goes on with the
 * rest, so that one damaged controller does not stop the others.
 */
import { NetworkStatus, NetworkType } from '@nembra/network-controller';
import { CHAIN_IDS, isRecord } from '@nembra/primitives';
import { defineMigration, recordAt, recordsOf, report, type Stored, toSafeJson } from './defineMigration';
import { useHexChainIds } from './hexChainIds';

/** The chains that report each network id, where it differs from the chain id. */
const CHAIN_IDS_BY_NETWORK_ID: Readonly<Record<string, readonly number[]>> = {
  0: [24, 211, 980, 989],
  1: [
    1, 2, 61, 101, 138, 262, 820, 1856, 1898, 31102, 43113, 71393, 103090, 201018, 201030, 210425, 420666, 2203181,
    2206132, 20180430,
  ],
  2: [9, 62, 821],
  7: [7, 63],
  10: [10, 2415],
  21: [21, 2138],
  79: [79, 20729],
  1000: [500, 1000],
  1001: [501, 1001],
  1024: [520, 1024],
  1230: [1230, 12306],
  2048: [1202, 2048],
  2221: [222, 2221],
  3344: [67588],
  37129: [24484],
  37480: [24734],
  48501: [85449],
  103090: [420420],
  11235813: [1620],
};

/** Networks whose incoming payments could be shown or hidden separately. */
const INCOMING_TRANSACTION_CHAIN_IDS = [
  CHAIN_IDS.MAINNET,
  CHAIN_IDS.GOERLI,
  CHAIN_IDS.BSC,
  '0x61',
  CHAIN_IDS.OPTIMISM,
  '0xaa37dc',
  CHAIN_IDS.POLYGON,
  '0x13881',
  CHAIN_IDS.AVAXCCHAIN,
  '0xa869',
  CHAIN_IDS.FANTOM,
  '0xfa2',
  CHAIN_IDS.SEPOLIA,
  CHAIN_IDS.TIVRA_GOERLI,
  CHAIN_IDS.TIVRA_SEPOLIA,
  CHAIN_IDS.TIVRA_MAINNET,
  '0x504',
  '0x507',
  '0x505',
  '0x64',
  CHAIN_IDS.SEI,
  CHAIN_IDS.MONAD,
];

export const from23to38 = {
  // Contacts were stored by network id, which several chains can share.
  23: defineMigration(23, ({ bg }) => {
    const controller = recordAt(bg, 'AddressBookController');
    if (!controller || !isRecord(controller.addressBook)) return;
    const network = recordAt(bg, 'NetworkController');
    const configured = recordsOf(network?.networkConfigurations).map(([, { chainId }]) => String(chainId));
    // Chain `1` counts as known even when nothing is configured. The ids are compared as strings,
    // since the keys of the address book are strings.
    const known = new Set(['1', String(recordAt(network, 'providerConfig')?.chainId), ...configured]);
    const addressBook: Record<string, Stored> = {};
    for (const [networkId, contacts] of recordsOf(controller.addressBook)) {
      // The chains that the user knows are preferred; if none of them is known, the contacts go to
      // every candidate. With chains 1 and 61 known, contacts under network id `1` are copied to
      // both. With neither 10 nor 2415 known, contacts under `10` also go to both, so that none is
      // lost. An id without a table entry is taken as the chain id itself.
      const candidates = CHAIN_IDS_BY_NETWORK_ID[networkId]?.map(String) ?? [networkId];
      const used = candidates.filter((chainId) => known.has(chainId));
      for (const chainId of used.length > 0 ? used : candidates) {
        const moved = recordsOf(contacts).map(([address, contact]) => [address, { ...contact, chainId }]);
        // Two network ids can lead to the same chain: id `0` lists chain 24, and id `24`, absent
        // from the table, stands for itself. The contacts are therefore merged, and for the same
        // address the one read later wins.
        addressBook[chainId] = { ...addressBook[chainId], ...Object.fromEntries(moved) };
      }
    }
    controller.addressBook = addressBook;
  }),

  24: defineMigration(24, ({ bg }) => {
    const controller = bg.NetworkController;
    if (!isRecord(controller)) return report(`Migration 24: Invalid network controller state: '${typeof controller}'`);
    const { network } = controller;
    if (typeof network !== 'string') return report(`Migration 24: Invalid network state: '${typeof network}'`);
    // One field is split in two: `'loading'` gives a null id with status Unknown, while `'5'`
    // gives id `'5'` with status Available. The old field is deleted once both are written.
    const isLoading = network === 'loading';
    controller.networkId = isLoading ? null : network;
    controller.networkStatus = isLoading ? NetworkStatus.Unknown : NetworkStatus.Available;
    delete controller.network;
  }),

  25: defineMigration(25, ({ root, bg }) => {
    const privacy = recordAt(root, 'privacy');
    // An unset mode counts as shown; only null and undefined fall back, so a stored `false` is
    // kept.
    const isShown = privacy?.thirdPartyApiMode ?? true;
    const preferences = recordAt(bg, 'PreferencesController');
    if (preferences) {
      // The stored choices are spread first, so the listed chains take the value of the old single
      // switch while entries for other chains survive.
      preferences.showIncomingTransactions = {
        ...(isRecord(preferences.showIncomingTransactions) && preferences.showIncomingTransactions),
        ...Object.fromEntries(INCOMING_TRANSACTION_CHAIN_IDS.map((chainId) => [chainId, isShown])),
      };
    }
    // Must follow the read above. It also runs when there are no preferences to carry the value
    // to.
    if (privacy) delete privacy.thirdPartyApiMode;
  }),

  26: defineMigration(26, ({ bg }) => {
    // This check only reports; the phishing data below is handled in any case.
    if (!isRecord(bg.KeyringController)) {
      report(`Migration 26: Invalid vault in KeyringController: '${typeof bg.KeyringController}'`);
    }
    const controller = recordAt(bg, 'PhishingController');
    // Taken before `listState` is deleted, so that both reports below show the state as it was
    // found.
    const json = toSafeJson(bg.PhishingController);
    if (controller?.listState) delete controller.listState;
    else report(`Migration 26: Invalid PhishingControllerState controller state: '${json}'`);
    // Both times are reset together or not at all. If either is missing or already 0, the state is
    // reported and neither changes.
    if (controller?.hotlistLastFetched && controller.stalelistLastFetched) {
      Object.assign(controller, { hotlistLastFetched: 0, stalelistLastFetched: 0 });
    } else {
      report(`Migration 26: Invalid PhishingControllerState hotlist and stale list fetched: '${json}'`);
    }
  }),

  27: defineMigration(27, ({ bg }) => {
    const controller = recordAt(bg, 'TransactionController');
    if (!controller) return;
    const network = recordAt(bg, 'NetworkController');
    const provider = recordAt(network, 'providerConfig');
    const configurations = recordsOf(network?.networkConfigurations).map(([, configuration]) => configuration);
    // Only transactions with a truthy `rawTransaction` enter the history; the transactions
    // themselves are not changed.
    controller.submitHistory = recordsOf(controller.transactions)
      .map(([, transaction]) => transaction)
      .filter(({ rawTransaction }) => rawTransaction)
      .map(({ chainId, transactionHash, origin, time, transaction, rawTransaction }) => {
        const serving = configurations.filter((configuration) => configuration.chainId === chainId);
        // The network type has three cases. A transaction on the provider's current chain takes
        // the provider's type, one on another configured chain becomes `rpc`, and one on an
        // unknown chain gets undefined. `networkUrl` lists the URL of each matching configuration,
        // so it is empty when there is none.
        const customType = serving.length > 0 ? NetworkType.rpc : undefined;
        return {
          chainId,
          hash: transactionHash,
          migration: true,
          networkType: provider?.chainId === chainId ? provider?.type : customType,
          networkUrl: serving.map(({ rpcUrl }) => rpcUrl),
          origin,
          time,
          transaction,
          rawTransaction,
        };
      });
  }),

  29: useHexChainIds,

  30: defineMigration(30, ({ bg }) => {
    // A stored `false` is overwritten as well.
    if (isRecord(bg.PreferencesController)) bg.PreferencesController.securityAlertsEnabled = true;
    else report(`Migration 30: Invalid PreferencesController state: '${typeof bg.PreferencesController}'`);
  }),

  34: defineMigration(34, ({ bg }) => {
    const controller = bg.NetworkController;
    if (!isRecord(controller)) return report(`Migration 34: Invalid NetworkController state: '${typeof controller}'`);
    const { providerConfig } = controller;
    // Fills in a ticker that is missing, null or empty; any other ticker stays.
    if (isRecord(providerConfig)) providerConfig.ticker ||= 'ETH';
    else report(`Migration 34: Invalid NetworkController providerConfig: '${typeof providerConfig}'`);
  }),

  // Does without `defineMigration`, so it awaits the given state itself and checks each level on
  // the way down to the controllers. Each exit hands back the root, even an invalid one, so that
  // whatever runs next still receives the state. The vault check reports but does not stop the
  // step.
  37: async (given: unknown) => {
    const root = await given;
    if (!isRecord(root)) return fail(root, `Migration 37: Invalid state error: '${typeof root}'`);
    const { engine } = root;
    if (!isRecord(engine)) return fail(root, `Migration 37: Invalid engine state error: '${typeof engine}'`);
    const bg = engine.backgroundState;
    if (!isRecord(bg)) return fail(root, `Migration 37: Invalid engine backgroundState error: '${typeof bg}'`);
    if (!isRecord(bg.KeyringController)) {
      report(`Migration 37: Invalid vault in KeyringController: '${typeof bg.KeyringController}'`);
    }
    const network = bg.NetworkController;
    if (!isRecord(network)) {
      return fail(root, `Migration 37: Invalid NetworkController state error: '${typeof network}'`);
    }
    // Null, which step 24 writes while the network is loading, ends the step here and stays in
    // NetworkController.
    if (!network.networkId) return root;
    root.inpageProvider = { networkId: network.networkId };
    delete network.networkId;
    return root;
  },

  38: defineMigration(38, ({ bg }) => {
    const controller = bg.CurrencyRateController;
    if (!isRecord(controller)) {
      return report(`Migration 38: Invalid CurrencyRateController state error: '${toSafeJson(controller)}'`);
    }
    const { currentCurrency, nativeCurrency, conversionRate, conversionDate, usdConversionRate } = controller;
    // Builds the controller state anew, so fields not named here are dropped. The rates move under
    // their currency: `nativeCurrency` `'ETH'` with `conversionRate` 1800 becomes
    // `currencyRates.ETH.conversionRate` 1800.
    bg.CurrencyRateController = {
      currentCurrency,
      currencyRates: { [String(nativeCurrency)]: { conversionRate, conversionDate, usdConversionRate } },
    };
  }),
};

/**
 * Reports the problem and returns the state untouched, which lets step 37 report and leave in a
 * single statement.
 */
function fail(state: unknown, message: string): unknown {
  report(message);
  return state;
}
