/*
 * Starts and stops the reading of assets as the wallet is opened, unlocked, locked or closed, and
 * reacts to changes of accounts, networks, transactions and connectivity in between. A start
 * creates a period and runs a first refresh: prepare the sources, fetch the selected accounts,
 * seed and price what is listed, then subscribe for polling. After each wait, a refresh compares
 * the current period with the one it began in, and quits if they differ. Refreshes queue on a
 * mutex, while fetches for a single network or sender run beside them. Results reach the state
 * through the functions in the options.
 */
import { Mutex } from '@nembra/controller-host';
import type { NetworkState } from '@nembra/network-controller';
import {
  areAddressesEqual,
  type CaipChainId,
  entriesOf,
  type Hex,
  type InternalAccount,
  toEvmCaipChainId,
} from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import type { AssetSubscriptions } from './AssetSubscriptions';
import { haveSameItems } from './collections';
import { log } from './log';
import type { AssetsControllerMessenger } from './messenger';
import { buildDataRequest, extractEnabledChains } from './requests';
import type { DataSources } from './sources/createDataSources';
import { isPriceableAsset } from './sources/PriceDataSource';
import { type EmitTrace, measureState, STATE_SIZE_TRACE } from './traces';
import type { AssetsControllerState, GetAssetsOptions } from './types';
import { waitAtMost } from './waiting';

export type AssetTrackerOptions = {
  messenger: AssetsControllerMessenger;
  sources: DataSources;
  subscriptions: AssetSubscriptions;
  getState(): AssetsControllerState;
  getAssets(accounts: InternalAccount[], options: GetAssetsOptions): Promise<unknown>;
  /** Adds the native coins and default tokens of the accounts, with a zero balance if none is known. */
  seed(accounts: InternalAccount[], chainIds: CaipChainId[]): void;
  markStale(accounts: InternalAccount[], chainIds: CaipChainId[]): void;
  queryMultipleAccounts(): boolean;
  trace?: EmitTrace;
};

/** The time between a start and a stop. Work that outlives a stop sees a different period, and ends. */
type Period = {
  /**
   * The selected accounts that were last acted on. Comparing with them shows whether an event
   * brings a real change.
   */
  accountIds: Set<string>;
  timer: ReturnType<typeof setInterval>;
  secondQuestion: ReturnType<typeof setTimeout>;
  /**
   * Stays false until the first refresh has had its chance to fetch, so that other events can't
   * set up subscriptions ahead of it.
   */
  isPolling: boolean;
};

const LOOK_AGAIN_MS = 180_000;
// How long after a start the accounts service is asked again for its chains. If the first request failed, only the
// nodes are read until then, which find fewer tokens.
const SECOND_QUESTION_MS = 15_000;
// How long a start waits for the list of chains that the accounts service serves, before it asks the nodes.
const PREPARATION_PATIENCE_MS = 2_000;

/**
 * Keeps the assets up to date while the wallet is unlocked and in the foreground. At other times it makes no
 * requests.
 */
export class AssetTracker {
  readonly #options: AssetTrackerOptions;
  readonly #messenger: AssetsControllerMessenger;
  readonly #refreshMutex = new Mutex();
  /**
   * Kept up to date while tracking is stopped too, so that the next start uses the current
   * networks.
   */
  #enabledChains: CaipChainId[];
  #period: Period | undefined;

  /**
   * Registers for events but starts nothing. Tracking begins with a call of updateActive, by the
   * owner or by one of these events.
   */
  constructor(options: AssetTrackerOptions) {
    const { messenger } = options;
    this.#options = options;
    this.#messenger = messenger;
    const { enabledNetworkMap } = messenger.call('NetworkEnablementController:getState');
    this.#enabledChains = extractEnabledChains(enabledNetworkMap);
    log('Initialized state', { enabledNetworkMap, enabledChains: this.#enabledChains });

    messenger.subscribe('ClientController:stateChange', () => this.updateActive());
    messenger.subscribe('KeyringController:unlock', () => this.updateActive());
    messenger.subscribe('KeyringController:lock', () => this.stop());
    messenger.subscribe('AccountTreeController:stateChange', () => this.#handleAccountTreeStateChange());
    messenger.subscribe('AccountTreeController:selectedAccountGroupChange', (id) =>
      this.#handleAccountGroupChanged(id),
    );
    messenger.subscribe('NetworkEnablementController:stateChange', (state) =>
      this.#handleEnabledNetworksChanged(state.enabledNetworkMap),
    );
    messenger.subscribe('NetworkController:networkAdded', ({ chainId }) => this.#handleNetworkAdded(chainId));
    messenger.subscribe('NetworkController:networkDidChange', (state) => this.#handleNetworkDidChange(state));
    // The selector limits this to changes of the network configurations, and the handler receives
    // the selected value, new and previous, instead of the whole state.
    messenger.subscribe(
      'NetworkController:stateChange',
      (networks: Networks, previous) => this.#refreshAssetsAfterNetworkChange(networks, previous),
      (state) => state.networkConfigurationsByChainId,
    );
    messenger.subscribe('TransactionController:unapprovedTransactionAdded', (transaction) =>
      this.#refreshSender(transaction, 'Failed to refresh assets after unapproved transaction added'),
    );
    messenger.subscribe('TransactionController:transactionConfirmed', (transaction) =>
      this.#refreshSender(transaction, 'Failed to refresh assets after transaction confirmed'),
    );
    messenger.subscribe('ConnectivityController:stateChange', ({ connectivityStatus }) =>
      this.#handleConnectivityChange(connectivityStatus === 'online'),
    );
  }

  get enabledChains(): CaipChainId[] {
    return this.#enabledChains;
  }

  get selectedAccounts(): InternalAccount[] {
    return this.#messenger.call('AccountTreeController:getAccountsFromSelectedAccountGroup');
  }

  get isTracking(): boolean {
    return this.#period !== undefined;
  }

  /**
   * Can be called repeatedly: a start does nothing while a period exists, and a stop does nothing
   * without one.
   */
  updateActive(): void {
    const { isUiOpen } = this.#messenger.call('ClientController:getState');
    const { isUnlocked } = this.#messenger.call('KeyringController:getState');
    if (isUiOpen && isUnlocked) this.#start();
    else this.stop();
  }

  stop(): void {
    if (!this.#period) return;
    const { subscriptions } = this.#options;
    log('Stopping asset tracking', {
      activeSubscriptionCount: subscriptions.size,
      hasPriceSubscription: subscriptions.hasPriceSubscription,
    });
    // Both timers have to end with the period, or they would keep asking the sources for chains in
    // the background.
    clearInterval(this.#period.timer);
    clearTimeout(this.#period.secondQuestion);
    this.#period = undefined;
    subscriptions.unsubscribeAll();
  }

  /** Updates the subscriptions. Does nothing while tracking is stopped or during its first refresh. */
  subscribeAssets(): void {
    if (!this.#period?.isPolling) return;
    const accounts = this.selectedAccounts;
    const unserved = this.#options.subscriptions.subscribeAssets(accounts, this.#enabledChains);
    // Chains without a source get no polls, so their balances would grow old unnoticed. Only EVM
    // chains are marked; the others are left as they are.
    this.#options.markStale(accounts, unserved.filter(isEvmChain));
  }

  /**
   * A source that gains or loses a chain can change who is first to claim it, so the whole
   * division is worked out again.
   */
  handleActiveChainsUpdate(dataSourceId: string, chains: CaipChainId[]): void {
    log('Data source active chains changed', { dataSourceId, chainCount: chains.length, chains });
    this.subscribeAssets();
  }

  #start(): void {
    const accounts = this.selectedAccounts;
    // Without accounts or enabled chains there is nothing to read. The handlers for the account
    // tree and the enabled networks call updateActive while no period exists, so the start is
    // tried again when either changes.
    if (this.#period || accounts.length === 0 || this.#enabledChains.length === 0) return;
    log('Starting asset tracking', {
      selectedAccountCount: accounts.length,
      enabledChainCount: this.#enabledChains.length,
    });
    const timer = setInterval(() => void this.#lookAgain(), LOOK_AGAIN_MS);
    const secondQuestion = setTimeout(() => void this.#refreshServedChains(), SECOND_QUESTION_MS);
    const period = { accountIds: toIds(accounts), timer, secondQuestion, isPolling: false };
    // Set before the refresh begins, because the refresh takes the current period as its first
    // step and gives up if there is none.
    this.#period = period;
    this.#runStartupRefresh(period).catch((error) => log('Failed to start asset tracking', error));
  }

  async #runStartupRefresh(period: Period): Promise<void> {
    await this.#refresh({ failure: 'Failed to fetch assets on startup', shouldPrepare: true });
    // The wallet can have been locked, or locked and reopened, during the refresh. A later period
    // measures the state and reads the other accounts itself.
    if (this.#period !== period) return;
    this.#options.trace?.({ name: STATE_SIZE_TRACE, data: measureState(this.#options.getState()) });
    await this.#fetchOtherAccounts();
  }

  /** Fetches the selected accounts, then seeds and subscribes even if that failed. Only one refresh runs at a time. */
  async #refresh({
    failure,
    chainIds,
    shouldPrepare,
  }: {
    failure: string;
    chainIds?: CaipChainId[];
    shouldPrepare?: boolean;
  }) {
    // Taken before the wait for the mutex. A refresh queued in one period then quits if its turn
    // comes in another, whose start has queued a refresh of its own.
    const period = this.#period;
    const release = await this.#refreshMutex.acquire();
    try {
      if (!period || this.#period !== period) return;
      // The wait is limited to 2,000 ms here and to twice that for the fetch, so one refresh keeps
      // the next waiting for about 6 seconds at most.
      if (shouldPrepare) await waitAtMost(this.#prepareSources(), PREPARATION_PATIENCE_MS);
      if (this.#period !== period) return;
      // Limit the wait, so that a silent node doesn't delay the next account. A late answer is still applied.
      await waitAtMost(this.#fetch(this.selectedAccounts, { chainIds }, failure), 2 * PREPARATION_PATIENCE_MS);
      if (this.#period !== period) return;
      // Has to be set before subscribeAssets, which returns early otherwise. This point is also
      // reached after a failed or slow fetch, so that polling can make up for it.
      period.isPolling = true;
      this.#seedAndPrice(chainIds ?? this.#enabledChains);
      this.subscribeAssets();
    } finally {
      // Runs after the early returns and after errors as well, or the refreshes behind this one
      // would wait forever.
      release();
    }
  }

  async #prepareSources(): Promise<void> {
    const { allowExternalServices, nativeAssets, nodes } = this.#options.sources;
    // Not awaited, so the lookup doesn't hold up the caller. Its failure is therefore caught here,
    // apart from that of the awaited request below.
    nodes.lookUpInactive(this.#enabledChains).catch((error) => log('Failed to look up inactive networks', error));
    if (allowExternalServices()) nativeAssets.initializeNativeAssetsMap();
    await this.#refreshServedChains();
  }

  /** Refreshes the chains that the accounts service serves. The answer is cached for several minutes. */
  async #refreshServedChains(): Promise<void> {
    const { accountsApi, allowExternalServices } = this.#options.sources;
    // Without permission for external services this resolves without a request, so callers don't
    // have to check it themselves.
    if (allowExternalServices()) await accountsApi.refreshActiveChains();
  }

  /**
   * Runs every 180,000 ms, that is every 3 minutes. The selected accounts aren't fetched here,
   * since their subscriptions poll them already. It renews what is known about the chains and then
   * reads the accounts that have no subscription.
   */
  async #lookAgain(): Promise<void> {
    await this.#prepareSources();
    await this.#fetchOtherAccounts();
  }

  // The list of accounts shows the value of each, so read the others too.
  async #fetchOtherAccounts(): Promise<void> {
    // Checked here because tracking can have stopped while the timer's preparation was waiting.
    if (!this.#period || !this.#options.queryMultipleAccounts()) return;
    const selectedIds = toIds(this.selectedAccounts);
    const others = this.#messenger
      .call('AccountsController:listMultichainAccounts')
      .filter(({ id }) => !selectedIds.has(id));
    await this.#fetch(others, {}, 'Failed to fetch the assets of the other accounts');
  }

  async #handleAccountTreeStateChange(): Promise<void> {
    // While tracking is stopped, the new tree may bring what a start was lacking, such as the
    // first accounts.
    if (!this.#period) return this.updateActive();
    const previous = this.#period.accountIds;
    const current = toIds(this.selectedAccounts);
    if (current.size === 0) return this.stop();
    if (haveSameItems(previous, current)) return;
    log('Account tree changed with new accounts, re-subscribing', {
      previousCount: previous.size,
      currentCount: current.size,
    });
    // Stored before the first wait, so that the second event for the same group finds equal sets
    // above and returns. The refresh reads the selection again when its turn comes, so after quick
    // switches the latest group is fetched.
    this.#period.accountIds = current;
    await this.#refresh({ failure: 'Failed to fetch assets after tree change' }).catch((error) =>
      log('Failed to refresh assets after tree change', error),
    );
  }

  // A new group arrives twice, by a state change and by this event. The first one does the work.
  async #handleAccountGroupChanged(groupId: string): Promise<void> {
    if (!groupId) return;
    const accountIds = [...toIds(this.selectedAccounts)];
    log('Account group changed', { accountCount: accountIds.length, accountIds });
    await this.#handleAccountTreeStateChange();
  }

  async #handleEnabledNetworksChanged(enabledNetworkMap: Record<string, Record<string, boolean>>): Promise<void> {
    const previous = this.#enabledChains;
    const current = extractEnabledChains(enabledNetworkMap);
    if (haveSameItems(previous, current)) return;
    this.#enabledChains = current;
    // Going from chains A and B to B and C, C is added and A is removed. Only C is fetched below;
    // A just loses its subscriptions.
    const addedChains = current.filter((chainId) => !previous.includes(chainId));
    const removedChains = previous.filter((chainId) => !current.includes(chainId));
    log('Enabled networks changed', {
      previousCount: previous.length,
      newCount: current.length,
      addedChains,
      removedChains,
    });
    if (!this.#period) return this.updateActive();
    // Comes before the fetch, so that polls of removed chains end without waiting for the added
    // ones. During the first refresh it does nothing, and that refresh subscribes with the new
    // list when it gets there.
    this.subscribeAssets();
    if (addedChains.length === 0) return;
    await this.#fetch(this.selectedAccounts, { chainIds: addedChains }, 'Failed to fetch assets of added networks');
    this.#seedAndPrice(addedChains);
  }

  async #handleNetworkAdded(hexChainId: Hex): Promise<void> {
    // Events name EVM chains by hex number, while assets use CAIP-2 ids: 0x89 becomes eip155:137.
    const caipChainId = toEvmCaipChainId(hexChainId);
    if (this.#options.sources.defaults.listOnChain(caipChainId).length > 0) {
      log('Network added — seeding default tracked assets', { hexChainId, caipChainId });
      // Default tokens are listed before the fetch, so that they show up without waiting for an
      // answer.
      this.#seedAndPrice([caipChainId]);
    }
    await this.#fetch(
      this.selectedAccounts,
      { chainIds: [caipChainId] },
      'Failed to refresh assets after network added',
    );
    // Covers chains without default tokens and asks for the prices of what the fetch has found.
    // Existing balances are kept, so seeding twice changes none of them.
    this.#seedAndPrice([caipChainId]);
  }

  async #handleNetworkDidChange({
    selectedNetworkClientId,
    networkConfigurationsByChainId,
  }: NetworkState): Promise<void> {
    // The state names the selected client, not its chain, so the chain is found through the
    // endpoint that carries the client id. If no network has it, nothing is refreshed.
    const network = Object.values(networkConfigurationsByChainId).find(({ rpcEndpoints }) =>
      rpcEndpoints.some(({ networkClientId }) => networkClientId === selectedNetworkClientId),
    );
    if (!this.#period || !network) return;
    const selectedChainId = toEvmCaipChainId(network.chainId);
    log('Selected EVM network switched', { selectedNetworkClientId, selectedChainId });
    const failure = 'Failed to refresh assets after network switch';
    // The fetch and the seeding are limited to the selected chain, but the subscriptions are
    // renewed for all enabled chains.
    await this.#refresh({ failure, chainIds: [selectedChainId], shouldPrepare: true });
  }

  /** Refreshes assets after a network was edited, because its node or its coin's symbol can have changed. */
  async #refreshAssetsAfterNetworkChange(networks: Networks, previous: Networks = {}): Promise<void> {
    // Compares by reference: an edited network is a new object, an untouched one is still the
    // same. A network missing from the previous value is new and is left to the handler for added
    // networks. Without a previous value, nothing counts as edited.
    const edited = entriesOf(networks).filter(
      ([chainId, network]) => previous[chainId] && previous[chainId] !== network,
    );
    if (edited.length === 0) return;
    const chainIds = edited.map(([chainId]) => toEvmCaipChainId(chainId));
    // Prices are left out, because the seeding step afterwards asks for those that are missing.
    const options: GetAssetsOptions = { chainIds, dataTypes: ['balance', 'metadata'] };
    await this.#fetch(this.selectedAccounts, options, 'Failed to refresh assets after network change');
    this.#seedAndPrice(chainIds);
  }

  async #refreshSender({ chainId, txParams }: TransactionMeta, failure: string): Promise<void> {
    if (!chainId || !txParams?.from) return;
    // Selected accounts that didn't send the transaction are not read. If the sender isn't
    // selected, the list is empty and the fetch returns at once.
    const senders = this.selectedAccounts.filter(({ address }) => areAddressesEqual(address, txParams.from));
    await this.#fetch(senders, { chainIds: [toEvmCaipChainId(chainId)] }, failure);
  }

  async #handleConnectivityChange(isOnline: boolean): Promise<void> {
    if (!this.#period) return;
    // Going offline marks the EVM chains right away instead of waiting for requests to fail.
    // Coming back also asks again which chains are served, since that request may have failed in
    // the meantime.
    if (isOnline) await this.#refresh({ failure: 'Failed to refresh assets after reconnecting', shouldPrepare: true });
    else this.#options.markStale(this.selectedAccounts, this.#enabledChains.filter(isEvmChain));
  }

  /** Fetches assets; logs failures instead of throwing them. */
  async #fetch(accounts: InternalAccount[], options: GetAssetsOptions, failure: string): Promise<void> {
    // Spares callers the check for a running period or an empty list. A read that has begun is not
    // cancelled by a later stop.
    if (!this.#period || accounts.length === 0) return;
    await this.#options
      .getAssets(accounts, { ...options, forceUpdate: true })
      .catch((error) => log(failure, { error }));
  }

  #seedAndPrice(chainIds: CaipChainId[]): void {
    if (!this.#period) return;
    const accounts = this.selectedAccounts;
    // Seeding comes first, so that newly listed assets are in the state by the time missing prices
    // are looked up.
    this.#options.seed(accounts, chainIds);
    this.#fetchMissingPricesWithoutCache(accounts, chainIds);
  }

  #fetchMissingPricesWithoutCache(accounts: InternalAccount[], chainIds: CaipChainId[]): void {
    const { allowExternalServices, prices } = this.#options.sources;
    if (!allowExternalServices() || accounts.length === 0) return;
    const { assetsPrice } = this.#options.getState();
    const assetsForPriceUpdate = prices
      .listHeldAssets(buildDataRequest({ accounts, chainIds, enabledChains: chainIds }))
      .filter((assetId) => !assetsPrice[assetId] && isPriceableAsset(assetId));
    // Returning here keeps the price cache when no price is missing.
    if (assetsForPriceUpdate.length === 0) return;
    prices.invalidatePriceCache();
    // Not awaited, so the caller goes on at once; the fetch logs its own failure.
    void this.#fetch(
      accounts,
      { chainIds, dataTypes: ['price'], assetsForPriceUpdate },
      'Failed to fetch missing prices',
    );
  }
}

type Networks = NetworkState['networkConfigurationsByChainId'];

function toIds(accounts: InternalAccount[]): Set<string> {
  return new Set(accounts.map(({ id }) => id));
}

/**
 * The CAIP-2 namespace for EVM chains is eip155, so eip155:1 passes and an id that begins with
 * "solana:" doesn't.
 */
function isEvmChain(chainId: CaipChainId): boolean {
  return chainId.startsWith('eip155:');
}
