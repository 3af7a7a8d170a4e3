import { createApiPlatformClient } from '@nembra/api-platform-client';
import {
  AssetsController,
  type AssetsControllerMessenger,
  type AssetsControllerOptions,
} from '@nembra/assets-controller';
import { type FetchFunction, Messenger } from '@nembra/controller-host';
import { NetworkController, type NetworkControllerMessenger } from '@nembra/network-controller';
import type { CaipAssetType, CaipChainId, Hex, InternalAccount } from '@nembra/primitives';
import type { FeatureFlags } from '@nembra/remote-feature-flag-controller';
import { createSampleAccount, TestRootMessenger } from '@nembra/test-kit';
import { toHex } from 'viem';

export const POLL_MS = 40;

export type AssetsOptions = Partial<
  Pick<AssetsControllerOptions, 'state' | 'trace' | 'balancePollingInterval' | 'defaultTrackedAssets'>
> & {
  worldUrl: string;
  accounts: InternalAccount[];
  settings?: { areServicesOn?: boolean; isDetectionOn?: boolean; areAllAccountsRead?: boolean };
  /** Replaces `fetch` for all requests of the wallet. */
  fetchFunction?: FetchFunction;
};

/** An account without any balance or history. */
export function createFreshAccount(): InternalAccount & { address: Hex } {
  const address = toHex(crypto.getRandomValues(new Uint8Array(20)));
  return { ...createSampleAccount({ id: `id-${address}`, address }), address };
}

/**
 * The assets controller with the real network controller and API client, polling fast. The first account is selected,
 * and Ethereum is enabled.
 */
export function startAssets({ worldUrl, accounts, settings: given, fetchFunction = fetch, ...options }: AssetsOptions) {
  const settings = { areServicesOn: true, isDetectionOn: true, areAllAccountsRead: false, ...given };
  const wallet = { isUiOpen: true, isUnlocked: true, selected: accounts.slice(0, 1) };
  const requests: string[] = [];
  const flags = { remoteFeatureFlags: {} as FeatureFlags };
  const recording =
    (send: FetchFunction): FetchFunction =>
    (url, init) => {
      requests.push(decodeURIComponent(`${url.slice(worldUrl.length)} ${init?.body ?? ''}`));
      return send(url, init);
    };
  const toEnablement = (chainIds: Hex[]) => ({
    enabledNetworkMap: { eip155: Object.fromEntries(chainIds.map((chainId) => [chainId, true])) },
  });

  const root = new TestRootMessenger<Played['actions'], Played['events']>();
  root.answer({
    'AccountsController:getState': () => ({
      internalAccounts: { accounts: Object.fromEntries(accounts.map((account) => [account.id, account])) },
    }),
    'AccountsController:listAccounts': () => accounts,
    'AccountsController:listMultichainAccounts': () => accounts,
    'AccountTreeController:getAccountsFromSelectedAccountGroup': () => wallet.selected,
    'ClientController:getState': () => wallet,
    'EarnController:getState': () => ({ pooled_staking: {} }),
    'KeyringController:getState': () => wallet,
    'NetworkEnablementController:getState': () => toEnablement(['0x1']),
    'RemoteFeatureFlagController:getState': () => flags,
  });
  const networkMessenger: NetworkControllerMessenger = new Messenger({ namespace: 'NetworkController', parent: root });
  const messenger: AssetsControllerMessenger = new Messenger({ namespace: 'AssetsController', parent: root });
  root.delegate({
    messenger: networkMessenger,
    actions: ['RemoteFeatureFlagController:getState'],
    events: ['ConnectivityController:stateChange', 'RemoteFeatureFlagController:stateChange'],
  });
  root.delegate({ messenger, actions: ACTIONS, events: EVENTS });

  const networks = new NetworkController({
    messenger: networkMessenger,
    nodaraProjectId: 'test-key',
    nodeUrlForm: `${worldUrl}/chains/{network}/v3/{key}`,
    getRpcServiceOptions: () => ({
      fetchFunction: recording(fetchFunction),
      retryDelaysMs: [],
      policyOptions: { circuitBreakDurationMs: POLL_MS },
    }),
  });
  const assets = new AssetsController({
    messenger,
    apiClient: createApiPlatformClient({
      clientProduct: 'test',
      clientVersion: '1',
      apiUrls: { ACCOUNTS: `${worldUrl}/accounts`, PRICES: `${worldUrl}/prices`, TOKEN: `${worldUrl}/tokens` },
      fetchFunction: recording(fetchFunction),
    }),
    chainRegistry: { url: `${worldUrl}/chain-list`, fetchFunction: recording(fetchFunction) },
    balancePollingInterval: POLL_MS,
    allowExternalServices: () => settings.areServicesOn,
    tokenDetectionEnabled: () => settings.isDetectionOn,
    queryMultipleAccounts: () => settings.areAllAccountsRead,
    ...options,
  });

  return {
    root,
    messenger,
    assets,
    networks,
    settings,
    /** The path and body of every request. */
    requests,
    amountOf: (assetId: CaipAssetType, { id } = accounts[0]!) => assets.state.assetsBalance[id]?.[assetId]?.amount,
    statusOf: (chainId: CaipChainId, { id } = accounts[0]!) => assets.state.balanceStatus[id]?.[chainId],
    setUnlocked(isUnlocked: boolean): void {
      wallet.isUnlocked = isUnlocked;
      root.publishAs(isUnlocked ? 'KeyringController:unlock' : 'KeyringController:lock');
    },
    setUiOpen(isUiOpen: boolean): void {
      wallet.isUiOpen = isUiOpen;
      root.publishAs('ClientController:stateChange', wallet);
    },
    select(account: InternalAccount): void {
      wallet.selected = [account];
      root.publishAs('AccountTreeController:selectedAccountGroupChange', `wallet/${account.id}`);
    },
    enable: (chainIds: Hex[]) => root.publishAs('NetworkEnablementController:stateChange', toEnablement(chainIds)),
    setFlags(remoteFeatureFlags: FeatureFlags): void {
      flags.remoteFeatureFlags = remoteFeatureFlags;
      root.publishAs('RemoteFeatureFlagController:stateChange', flags);
    },
    stop(): void {
      assets.destroy();
      networks.destroy();
    },
  };
}

type Event = (typeof EVENTS)[number];

/** Replacements of the other controllers, with only the state that the assets controller reads. */
type Played = {
  actions: { type: `${string}:${string}`; handler: (...args: never[]) => unknown };
  events: { [Type in Event]: { type: Type; payload: unknown[] } }[Event];
};

const ACTIONS = [
  'AccountsController:getState',
  'AccountsController:listAccounts',
  'AccountsController:listMultichainAccounts',
  'AccountTreeController:getAccountsFromSelectedAccountGroup',
  'ClientController:getState',
  'EarnController:getState',
  'KeyringController:getState',
  'MoxelController:getRunnableMoxels',
  'MoxelController:handleRequest',
  'NetworkController:getNetworkClientById',
  'NetworkController:getState',
  'NetworkController:lookupNetwork',
  'NetworkEnablementController:getState',
  'PermissionController:getPermissions',
  'RemoteFeatureFlagController:getState',
] as const;

const EVENTS = [
  'AccountActivityService:balanceUpdated',
  'AccountsController:accountBalancesUpdated',
  'AccountsController:accountRemoved',
  'AccountTreeController:selectedAccountGroupChange',
  'AccountTreeController:stateChange',
  'ClientController:stateChange',
  'ConnectivityController:stateChange',
  'EarnController:stateChange',
  'KeyringController:lock',
  'KeyringController:unlock',
  'MoxelController:moxelInstalled',
  'NetworkController:networkAdded',
  'NetworkController:networkDidChange',
  'NetworkController:stateChange',
  'NetworkEnablementController:stateChange',
  'PermissionController:stateChange',
  'RemoteFeatureFlagController:stateChange',
  'TransactionController:transactionConfirmed',
  'TransactionController:unapprovedTransactionAdded',
] as const;
