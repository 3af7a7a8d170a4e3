import { BaseController, createProjectLogger } from '@nembra/controller-host';
import { ChainId, DEFAULT_NODARA_NETWORKS, POPULAR_NETWORK_NAMES } from '@nembra/network-controller';
import {
  BtcScope,
  type CaipAssetType,
  type CaipChainId,
  CHAIN_IDS,
  type Hex,
  isCaipChainId,
  isHex,
  KnownCaipNamespace,
  parseCaipChainId,
  SolScope,
  TrxScope,
  toEvmCaipChainId,
  toHex,
  XlmScope,
} from '@nembra/primitives';
import type { Draft } from 'immer';
import { Slip44Service } from './Slip44Service';
import type {
  NativeAssetSource,
  NetworkEnablementControllerMessenger,
  NetworkEnablementControllerMethods,
  NetworkEnablementControllerState,
  NetworkStorageKey,
} from './types';

type NetworkKeys = {
  namespace: string;
  storageKey: NetworkStorageKey;
  caipChainId: CaipChainId;
  reference: string;
};
type EnabledNetworkMap = NetworkEnablementControllerState['enabledNetworkMap'];

/** The popular EVM networks, in display order. */
export const POPULAR_NETWORKS: readonly Hex[] = POPULAR_NETWORK_NAMES.map((name) => ChainId[name]);

const POPULAR_MULTICHAIN_NETWORKS = [BtcScope.Mainnet, SolScope.Mainnet, TrxScope.Mainnet, XlmScope.Pubnet] as const;

const flags = { persist: true, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: true };
const metadata = { enabledNetworkMap: flags, nativeAssetIdentifiers: flags };

const log = createProjectLogger('network-enablement-controller');

/** A new wallet enables all its popular networks, and no test network. */
export const getDefaultNetworkEnablementControllerState = (): NetworkEnablementControllerState => ({
  enabledNetworkMap: {
    eip155: Object.fromEntries(
      DEFAULT_NODARA_NETWORKS.filter((name) => POPULAR_NETWORK_NAMES.includes(name)).map((name) => [
        ChainId[name],
        true,
      ]),
    ),
    solana: { [SolScope.Mainnet]: true, [SolScope.Testnet]: false, [SolScope.Devnet]: false },
    bip122: { [BtcScope.Mainnet]: true, [BtcScope.Testnet]: false, [BtcScope.Signet]: false },
    tron: { [TrxScope.Mainnet]: true, [TrxScope.Nile]: false, [TrxScope.Shasta]: false },
    stellar: { [XlmScope.Pubnet]: true, [XlmScope.Testnet]: false },
  },
  nativeAssetIdentifiers: {},
});

/** Keeps which networks the wallet's overviews include. */
export class NetworkEnablementController
  extends BaseController<
    'NetworkEnablementController',
    NetworkEnablementControllerState,
    NetworkEnablementControllerMessenger
  >
  implements NetworkEnablementControllerMethods
{
  #isSelectionKept = false;

  constructor({
    messenger,
    state,
  }: {
    messenger: NetworkEnablementControllerMessenger;
    state?: Partial<NetworkEnablementControllerState>;
  }) {
    super({
      name: 'NetworkEnablementController',
      metadata,
      messenger,
      state: { ...getDefaultNetworkEnablementControllerState(), ...state },
    });
    messenger.registerMethodActionHandlers(this, [
      'enableNetwork',
      'enableNetworkInNamespace',
      'enableAllPopularNetworks',
      'disableNetwork',
      'isNetworkEnabled',
      'listPopularEvmNetworks',
      'listPopularMultichainNetworks',
      'listPopularNetworks',
      'init',
      'initNativeAssetIdentifiers',
    ]);
    messenger.subscribe('NetworkController:networkAdded', ({ chainId }) => this.#onAddNetwork(chainId));
    messenger.subscribe('NetworkController:networkRemoved', ({ chainId }) => this.#removeNetworkEntry(chainId));
  }

  enableNetwork(chainId: NetworkStorageKey): void {
    const keys = deriveKeys(chainId);
    this.update(({ enabledNetworkMap }) => {
      disableAll(enabledNetworkMap);
      setEnabled(enabledNetworkMap, keys, true);
    });
  }

  enableNetworkInNamespace(chainId: NetworkStorageKey, namespace: string): void {
    const keys = deriveKeys(chainId);
    if (keys.namespace !== namespace) {
      throw new Error(
        `Chain ID ${chainId} belongs to namespace ${keys.namespace}, but namespace ${namespace} was specified`,
      );
    }
    this.update(({ enabledNetworkMap }) => {
      disableAll({ [namespace]: enabledNetworkMap[namespace] ?? {} });
      setEnabled(enabledNetworkMap, keys, true);
    });
  }

  enableAllPopularNetworks(): void {
    const popularNetworks = this.listPopularNetworks();
    this.update(({ enabledNetworkMap }) => {
      disableAll(enabledNetworkMap);
      for (const chainId of popularNetworks) setEnabled(enabledNetworkMap, deriveKeys(chainId), true);
    });
  }

  /**
   * Runs a function that adds a network for another reason than the user's choice. The enabled networks stay as they
   * are. Only a popular network joins them, if they are the popular ones.
   */
  keepSelectionWhile<Result>(add: () => Result): Result {
    this.#isSelectionKept = true;
    try {
      return add();
    } finally {
      this.#isSelectionKept = false;
    }
  }

  disableNetwork(chainId: NetworkStorageKey): void {
    this.update(({ enabledNetworkMap }) => {
      setEnabled(enabledNetworkMap, deriveKeys(chainId), false);
    });
  }

  isNetworkEnabled(chainId: NetworkStorageKey): boolean {
    return isEnabled(this.state.enabledNetworkMap, deriveKeys(chainId));
  }

  listPopularEvmNetworks(): Hex[] {
    const configurations = this.#getEvmConfigurations();
    return POPULAR_NETWORKS.filter((chainId) => configurations[chainId]);
  }

  listPopularMultichainNetworks(): CaipChainId[] {
    const configurations = this.#getMultichainConfigurations();
    return POPULAR_MULTICHAIN_NETWORKS.filter((chainId) => configurations[chainId]);
  }

  listPopularNetworks(): CaipChainId[] {
    return [...this.listPopularEvmNetworks().map(toEvmCaipChainId), ...this.listPopularMultichainNetworks()];
  }

  async init(): Promise<void> {
    const evmNetworks = Object.keys(this.#getEvmConfigurations()).map((chainId) => deriveKeys(chainId as Hex));
    const networks = [
      ...evmNetworks,
      ...Object.keys(this.#getMultichainConfigurations()).map((chainId) => deriveKeys(chainId as CaipChainId)),
    ];
    const identifiers: NetworkEnablementControllerState['nativeAssetIdentifiers'] = {};
    for (const { caipChainId, reference } of evmNetworks) {
      if (this.state.nativeAssetIdentifiers[caipChainId]) continue;
      identifiers[caipChainId] = await getEvmNativeAssetIdentifier(caipChainId, reference);
    }
    this.update((state) => {
      for (const keys of networks) {
        const isKnown = typeof state.enabledNetworkMap[keys.namespace]?.[keys.storageKey] === 'boolean';
        if (!isKnown) setEnabled(state.enabledNetworkMap, keys, false);
      }
      Object.assign(state.nativeAssetIdentifiers, identifiers);
    });
  }

  async initNativeAssetIdentifiers(networks: readonly NativeAssetSource[]): Promise<void> {
    const identifiers: NetworkEnablementControllerState['nativeAssetIdentifiers'] = {};
    for (const { chainId, nativeCurrency } of networks) {
      const { namespace, reference } = parseCaipChainId(chainId);
      if (nativeCurrency.includes('/slip44:')) {
        identifiers[chainId] = nativeCurrency as CaipAssetType;
      } else if (namespace === KnownCaipNamespace.Eip155) {
        identifiers[chainId] = await getEvmNativeAssetIdentifier(chainId, reference);
      } else {
        const coinType = Slip44Service.getSlip44BySymbol(nativeCurrency);
        if (coinType !== undefined) identifiers[chainId] = buildNativeAssetIdentifier(chainId, coinType);
      }
    }
    this.update((state) => {
      Object.assign(state.nativeAssetIdentifiers, identifiers);
    });
  }

  async #onAddNetwork(chainId: Hex): Promise<void> {
    const isSelectionKept = this.#isSelectionKept;
    const keys = deriveKeys(chainId);
    const identifier = await getEvmNativeAssetIdentifier(keys.caipChainId, keys.reference).catch((error) => {
      log('The coin type of a new network is not known', chainId, error);
      return undefined;
    });
    // The network was removed meanwhile. Enabling it would leave the wallet with a missing network.
    if (!this.#getEvmConfigurations()[chainId]) return;

    const joinsOthers = POPULAR_NETWORKS.includes(toHex(keys.reference)) && this.#isInPopularNetworksMode();
    this.update((state) => {
      if (!joinsOthers && !isSelectionKept) disableAll(state.enabledNetworkMap);
      setEnabled(state.enabledNetworkMap, keys, joinsOthers || !isSelectionKept);
      if (identifier) state.nativeAssetIdentifiers[keys.caipChainId] = identifier;
    });
  }

  #removeNetworkEntry(chainId: Hex): void {
    const keys = deriveKeys(chainId);
    const configured = Object.keys(this.#getEvmConfigurations()) as Hex[];
    const replacement =
      configured.find((id) => id === CHAIN_IDS.MAINNET) ??
      configured.find((id) => POPULAR_NETWORKS.includes(id)) ??
      configured[0];
    this.update((state) => {
      const isLast = isOnlyNetworkEnabledInNamespace(state, keys);
      delete state.enabledNetworkMap[keys.namespace]?.[keys.storageKey];
      delete state.nativeAssetIdentifiers[keys.caipChainId];
      if (isLast && replacement) setEnabled(state.enabledNetworkMap, deriveKeys(replacement), true);
    });
  }

  /** Whether several popular networks are enabled. Another popular one is then added instead of replacing them. */
  #isInPopularNetworksMode(): boolean {
    return this.listPopularEvmNetworks().filter((chainId) => this.isNetworkEnabled(chainId)).length > 1;
  }

  #getEvmConfigurations() {
    return this.messenger.call('NetworkController:getState').networkConfigurationsByChainId;
  }

  #getMultichainConfigurations() {
    return this.messenger.call('MultichainNetworkController:getState').multichainNetworkConfigurationsByChainId;
  }
}

/** The keys of a network in the state, from either form of its chain id. */
export function deriveKeys(chainId: NetworkStorageKey): NetworkKeys {
  const caipChainId = isCaipChainId(chainId) ? chainId : toEvmCaipChainId(chainId as Hex);
  const { namespace, reference } = parseCaipChainId(caipChainId);
  const keys = { namespace, reference, caipChainId };
  if (namespace !== KnownCaipNamespace.Eip155) return { ...keys, storageKey: caipChainId };
  return { ...keys, storageKey: isHex(chainId) ? chainId : toHex(reference) };
}

export function buildNativeAssetIdentifier(caipChainId: CaipChainId, coinType: number): CaipAssetType {
  return `${caipChainId}/slip44:${coinType}`;
}

async function getEvmNativeAssetIdentifier(caipChainId: CaipChainId, reference: string): Promise<CaipAssetType> {
  return buildNativeAssetIdentifier(caipChainId, await Slip44Service.getEvmSlip44(Number(reference)));
}

function isOnlyNetworkEnabledInNamespace(
  { enabledNetworkMap }: NetworkEnablementControllerState,
  { namespace, storageKey }: NetworkKeys,
): boolean {
  const enabled = Object.entries(enabledNetworkMap[namespace] ?? {}).filter(([, isOn]) => isOn);
  return enabled.length === 1 && enabled[0]?.[0] === storageKey;
}

function isEnabled(enabledNetworkMap: EnabledNetworkMap, { namespace, storageKey }: NetworkKeys): boolean {
  return enabledNetworkMap[namespace]?.[storageKey] ?? false;
}

function setEnabled(
  enabledNetworkMap: Draft<EnabledNetworkMap>,
  { namespace, storageKey }: NetworkKeys,
  isOn: boolean,
): void {
  enabledNetworkMap[namespace] ??= {};
  enabledNetworkMap[namespace][storageKey] = isOn;
}

function disableAll(enabledNetworkMap: Draft<EnabledNetworkMap>): void {
  for (const bucket of Object.values(enabledNetworkMap)) {
    for (const storageKey of Object.keys(bucket)) bucket[storageKey as NetworkStorageKey] = false;
  }
}
