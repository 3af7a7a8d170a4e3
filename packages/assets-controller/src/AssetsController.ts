/*
 * Holds the asset state and offers the actions on it, such as reading, adding, hiding and pricing
 * assets. Reads go through the reader and polls through the subscriptions, while the tracker
 * decides when these happen without being asked. What the reader delivers comes back to #apply,
 * which writes it to the state and announces newly found assets. User actions write to the state
 * directly and then, where needed, read again or renew the subscriptions. Asset ids given to the
 * actions on single assets are checked and normalized before they serve as keys.
 */
import { BaseController } from '@nembra/controller-host';
import {
  type CaipAssetType,
  type CaipChainId,
  entriesOf,
  getChainIdOfAsset,
  type InternalAccount,
  isCaipAssetType,
  isCaipChainId,
  isEqualJson,
  isValidDecimals,
  keysOf,
  normalizeAssetId,
} from '@nembra/primitives';
import type { Draft } from 'immer';
import { AssetReader } from './AssetReader';
import { AssetSubscriptions } from './AssetSubscriptions';
import { AssetTracker } from './AssetTracker';
import { applyResponse, applyStatus, ZERO_BALANCE } from './applyResponse';
import { log } from './log';
import type { AssetsControllerMessenger } from './messenger';
import { getAssetType, isAliasOfCoin, isNativeAsset } from './NativeAssets';
import {
  formatExchangeRatesForBridge,
  formatStateForTransactionPay,
  getAssetFromState,
  getAssetsByIds,
  getAssetsFromState,
} from './queries';
import { buildDataRequest, getEnabledChainsForAccount } from './requests';
import { listAssetIds } from './responses';
import { BALANCE_POLLING_INTERVAL_MS } from './sources/AbstractDataSource';
import { createDataSources, type DataSources, type DataSourcesOptions } from './sources/createDataSources';
import { getDefaultAssetsControllerState, metadata, toStartingState } from './state';
import type { EmitTrace } from './traces';
import type {
  AccountAsset,
  AssetBalance,
  AssetPrice,
  AssetQueryOptions,
  AssetsControllerState,
  BridgeExchangeRates,
  CustomAssetInfo,
  DataRequest,
  DataResponse,
  GetAssetsOptions,
  TransactionPayAssets,
} from './types';

export type AssetsControllerOptions = DataSourcesOptions & {
  state?: Partial<AssetsControllerState>;
  /** In milliseconds. */
  balancePollingInterval?: number;
  /** Whether accounts outside of the selected group are read too, less often. */
  queryMultipleAccounts(): boolean;
  trace?: EmitTrace;
};

type ByAsset<Value> = Record<CaipAssetType, Value>;

/** Keeps the balances, metadata and prices of all accounts on all chains. */
export class AssetsController extends BaseController<
  'AssetsController',
  AssetsControllerState,
  AssetsControllerMessenger
> {
  readonly #sources: DataSources;
  readonly #reader: AssetReader;
  readonly #subscriptions: AssetSubscriptions;
  readonly #tracker: AssetTracker;

  constructor({
    state,
    balancePollingInterval = BALANCE_POLLING_INTERVAL_MS,
    queryMultipleAccounts,
    trace,
    ...options
  }: AssetsControllerOptions) {
    const { messenger } = options;
    super({ name: 'AssetsController', metadata, messenger, state: toStartingState(state) });
    // A function instead of a value, because an update replaces the state object and a stored
    // reference would go out of date.
    const getState = () => this.state;
    const sources = createDataSources({
      ...options,
      getAssetsState: getState,
      // The tracker is looked up when this is called, not now: it is created further down, from
      // these same sources. A source must not report its chains before that.
      onActiveChainsUpdated: (sourceName, chains) => this.#tracker.handleActiveChainsUpdate(sourceName, chains),
      onAssetsUpdate: (response, sourceName) => this.handleAssetsUpdate(response, sourceName),
    });
    this.#sources = sources;
    this.#reader = new AssetReader({ sources, getState, apply: (response, read) => this.#apply(response, read) });
    this.#subscriptions = new AssetSubscriptions({
      sources,
      getState,
      trace,
      balancePollingInterval,
      handleAssetsUpdate: (...update) => this.handleAssetsUpdate(...update),
    });
    this.#tracker = new AssetTracker({
      messenger,
      sources,
      getState,
      trace,
      queryMultipleAccounts,
      subscriptions: this.#subscriptions,
      getAssets: (accounts, fetchOptions) => this.getAssets(accounts, fetchOptions),
      seed: (accounts, chainIds) => this.#seed(accounts, chainIds),
      markStale: (accounts, chainIds) => this.#markStale(accounts, chainIds),
    });
    // These methods can be called through the messenger by name, so renaming one means changing
    // this list too.
    messenger.registerMethodActionHandlers(this, [
      'addCustomAsset',
      'getAssets',
      'getExchangeRatesForBridge',
      'getStateForTransactionPay',
      'hideAsset',
      'setSelectedCurrency',
    ]);
    messenger.subscribe('AccountsController:accountRemoved', (accountId) => this.#forgetAccount(accountId));
    // Comes after the subscriptions and the tracker exist, since a source that starts its work can
    // call back into both.
    sources.rpc.initialize();
    // The wallet can be open and unlocked already, and then no event would follow to start
    // tracking.
    this.#tracker.updateActive();
  }

  /**
   * Reads, stores and returns the assets of the accounts; by default everything, on all enabled chains. A chain that
   * cannot be read keeps its balances and is marked as stale. Throws an `AssetsDataSourceError` when none could be
   * read.
   */
  async getAssets(
    accounts: InternalAccount[],
    options: GetAssetsOptions = {},
  ): Promise<Record<string, ByAsset<AccountAsset>>> {
    const { enabledChains } = this.#tracker;
    // An option passed as undefined takes its default too. The tracker counts on this when it
    // refreshes without naming chains. The values found here come after the spread in the request
    // below, so they replace the undefined ones.
    const {
      chainIds = enabledChains,
      assetTypes = ['fungible'],
      dataTypes = ['balance', 'metadata', 'price'],
    } = options;
    // Without the fungible type the list is empty, so nothing is read and the result is drawn from
    // no chain.
    const chains = assetTypes.includes('fungible') ? chainIds : [];
    if (accounts.length > 0 && chains.length > 0) {
      await this.#reader.read(
        buildDataRequest({ ...options, accounts, chainIds, enabledChains, assetTypes, dataTypes }),
      );
    }
    // Answers from the state after the read, so the result also has assets that were stored
    // earlier.
    return Object.fromEntries(accounts.map(({ id }) => [id, getAssetsFromState(this.state, id, chains)]));
  }

  /** Receives everything that a source delivers by itself: polls and pushes. */
  handleAssetsUpdate(response: DataResponse, sourceName: string, request?: DataRequest): Promise<void> {
    return this.#reader.receive(response, sourceName, request);
  }

  async getAssetsBalance(
    accounts: InternalAccount[],
    options?: AssetQueryOptions,
  ): Promise<Record<string, ByAsset<AssetBalance>>> {
    const assets = await this.getAssets(accounts, { ...options, dataTypes: ['balance', 'metadata'] });
    return Object.fromEntries(
      entriesOf(assets).map(([accountId, held]) => [
        accountId,
        Object.fromEntries(Object.values(held).map(({ id, balance }) => [id, balance])),
      ]),
    );
  }

  async getAssetsPrice(accounts: InternalAccount[], options?: AssetQueryOptions): Promise<ByAsset<AssetPrice>> {
    const assets = await this.getAssets(accounts, { ...options, dataTypes: ['price'] });
    // An asset held by several accounts occurs several times here and the last one wins. That
    // makes no difference, because the state has one price per asset, not per account.
    return Object.fromEntries(
      Object.values(assets).flatMap((held) => Object.values(held).map(({ id, price }) => [id, price])),
    );
  }

  getAccountAssetByID(accountId: string, assetId: CaipAssetType): AccountAsset | undefined {
    checkAccountId('getAccountAssetByID', accountId);
    return getAssetFromState(this.state, accountId, readAssetId('getAccountAssetByID', assetId));
  }

  getAccountAssetsByIDs(accountId: string, assetIds: CaipAssetType[]): ByAsset<AccountAsset> {
    checkAccountId('getAccountAssetsByIDs', accountId);
    return getAssetsByIds(
      this.state,
      accountId,
      assetIds.map((assetId) => readAssetId('getAccountAssetsByIDs', assetId)),
    );
  }

  getAccountAssetsByScope(accountId: string, scope: CaipChainId): ByAsset<AccountAsset> {
    checkAccountId('getAccountAssetsByScope', accountId);
    if (!isCaipChainId(scope))
      throw new Error(`AssetsController.getAccountAssetsByScope: invalid CAIP-2 scope "${String(scope)}"`);
    return getAssetsFromState(this.state, accountId, [scope]);
  }

  getExchangeRatesForBridge(): BridgeExchangeRates {
    const { networkConfigurationsByChainId } = this.messenger.call('NetworkController:getState');
    return formatExchangeRatesForBridge({ ...this.state, networkConfigurationsByChainId });
  }

  getStateForTransactionPay(): TransactionPayAssets {
    const { networkConfigurationsByChainId } = this.messenger.call('NetworkController:getState');
    // The user can pay with any account, not only the selected one.
    const accounts = this.messenger.call('AccountsController:listAccounts');
    return formatStateForTransactionPay({ ...this.state, networkConfigurationsByChainId, accounts });
  }

  /** Adds an asset, or shows a hidden one again. If the first read fails, the asset is still added and polled. */
  async addCustomAsset(accountId: string, givenAssetId: CaipAssetType, info?: CustomAssetInfo): Promise<void> {
    const assetId = readAssetId('addCustomAsset', givenAssetId);
    // Checked before the state is written, because an entry under an unknown id would stay behind:
    // the cleanup runs when an existing account is removed.
    if (!this.#hasAccount(accountId)) throw new Error('AssetsController.addCustomAsset: no account has this id');
    if (info && !isValidDecimals(info.decimals)) throw new Error('AssetsController.addCustomAsset: invalid decimals');
    // The native coin is already listed under its own id.
    if (isAliasOfCoin(assetId)) return;
    log('Adding custom asset', { accountId, assetId });
    this.update((state) => {
      const added = state.customAssets[accountId] ?? [];
      // Adding an asset twice leaves the list as it is, but still shows the asset again and takes
      // over the new info.
      if (!added.includes(assetId)) state.customAssets[accountId] = [...added, assetId];
      unhide(state, assetId);
      if (info) {
        const { symbol, name, decimals, iconUrl: image, aggregators, occurrences } = info;
        state.assetsInfo[assetId] = {
          type: getAssetType(assetId),
          symbol,
          name,
          decimals,
          image,
          aggregators,
          occurrences,
        };
      }
      // A balance that is already known is kept. Without one the asset starts at zero, so that it
      // is listed before the read has answered, and also if the read fails.
      state.assetsBalance[accountId] ??= {};
      state.assetsBalance[accountId][assetId] ??= ZERO_BALANCE;
    });
    // For an account outside of the selected group this list is empty, so nothing is read now and
    // the asset is only stored.
    const accounts = this.#tracker.selectedAccounts.filter(({ id }) => id === accountId);
    try {
      await this.getAssets(accounts, {
        chainIds: [getChainIdOfAsset(assetId)],
        forceUpdate: true,
        updateMode: 'merge',
      });
    } finally {
      // Runs after a failed read as well, because the new asset can call for the extra node
      // subscription. The error still reaches the caller.
      this.#tracker.subscribeAssets();
    }
  }

  /** The asset stays listed while the account still holds some of it. */
  removeCustomAsset(accountId: string, givenAssetId: CaipAssetType): void {
    const assetId = readAssetId('removeCustomAsset', givenAssetId);
    log('Removing custom asset', { accountId, assetId });
    // An asset that was found by a source and not added by hand is left untouched.
    if (!this.state.customAssets[accountId]?.includes(assetId)) return;
    this.update((state) => {
      const others = state.customAssets[accountId]?.filter((added) => added !== assetId) ?? [];
      // An emptied list is deleted, so that accounts without custom assets have no entry.
      if (others.length > 0) state.customAssets[accountId] = others;
      else delete state.customAssets[accountId];
      const balances = state.assetsBalance[accountId];
      // An amount of "0.00" becomes 0, and the entry goes. "1.5" stays, and a missing balance
      // gives NaN, which is not equal to 0, so nothing is deleted. Default assets keep their zero
      // balance, since they are listed in any case.
      if (Number(balances?.[assetId]?.amount) === 0 && !this.#sources.defaults.isAlwaysListed(assetId))
        delete balances?.[assetId];
    });
    // The removed asset can have been the last one that needed the extra node subscription, which
    // then ends.
    this.#tracker.subscribeAssets();
  }

  /** Hides the asset for all accounts. */
  hideAsset(givenAssetId: CaipAssetType): void {
    const assetId = readAssetId('hideAsset', givenAssetId);
    log('Hiding asset', { assetId });
    // Sets a flag and nothing else. The balance and the custom entry remain, so the asset can be
    // shown again without a read.
    this.update((state) => {
      state.assetPreferences[assetId] ??= {};
      state.assetPreferences[assetId].hidden = true;
    });
  }

  unhideAsset(givenAssetId: CaipAssetType): void {
    const assetId = readAssetId('unhideAsset', givenAssetId);
    log('Unhiding asset', { assetId });
    this.update((state) => {
      unhide(state, assetId);
    });
  }

  /** Removes all prices; the prices in the new currency are loaded next. */
  setSelectedCurrency(currency: string): void {
    const previousCurrency = this.state.selectedCurrency;
    // Lower case makes "EUR" and "eur" the same setting, so choosing the current currency again
    // keeps the prices.
    const selectedCurrency = currency.toLowerCase();
    if (selectedCurrency === previousCurrency) return;
    // Currency and prices change in one update, so that nobody sees old prices under the new
    // currency.
    this.update((state) => {
      state.selectedCurrency = selectedCurrency;
      state.assetsPrice = {};
      state.stalePrices = [];
    });
    log('Current currency changed', { previousCurrency, selectedCurrency });
    // While external services are off, no request is made and the prices stay empty.
    if (!this.#sources.allowExternalServices()) return;
    // Has to come before the read, which could otherwise be answered with prices cached for the
    // previous currency.
    this.#sources.prices.invalidatePriceCache();
    // The ids come from the state as a whole and not just from the selected accounts, because the
    // update above removed the prices of all assets.
    const assetsForPriceUpdate = listAssetIds(this.state);
    this.getAssets(this.#tracker.selectedAccounts, {
      forceUpdate: true,
      dataTypes: ['price'],
      assetsForPriceUpdate,
    }).catch((error) => log('Failed to fetch asset prices after current currency change', error));
  }

  subscribeAssetsPrice(accounts: InternalAccount[], chains: CaipChainId[]): void {
    // Without this check, prices would be polled while the wallet is locked or in the background.
    if (this.#tracker.isTracking) this.#subscriptions.subscribeAssetsPrice(accounts, chains);
  }

  unsubscribeAssetsPrice(): void {
    this.#subscriptions.unsubscribeAssetsPrice();
  }

  /**
   * Call it when the user has switched external services on or off: requests that are no longer allowed stop at once.
   */
  restartTracking(): void {
    // The stop is needed, because updateActive leaves a running period alone. The new period
    // divides the chains again and checks anew whether external services are allowed.
    this.#tracker.stop();
    this.#tracker.updateActive();
  }

  /** Resets the state when the wallet is deleted. The selected currency stays, since it is the user's setting. */
  resetState(): void {
    this.update(({ selectedCurrency }) => ({ ...getDefaultAssetsControllerState(), selectedCurrency }));
    this.#sources.directory.forgetQuestions();
    // Refreshes still waiting from before the reset belong to the old period and quit, and the new
    // period seeds the empty state again.
    this.restartTracking();
  }

  override destroy(): void {
    // Tracking stops while the sources still exist, since ending a subscription calls into its
    // source. The sources follow, and the base class comes last.
    this.#tracker.stop();
    const { accountsApi, rpc, moxels, staked, prices } = this.#sources;
    for (const source of [accountsApi, rpc, moxels, staked, prices]) source.destroy();
    super.destroy();
  }

  #apply(response: DataResponse, read?: DataRequest): void {
    // The state from before the update has two uses: applyResponse gets it beside the draft, and
    // the loop below compares with it to find new assets.
    const { state } = this;
    const { defaults } = this.#sources;
    const hasAccount = (accountId: string) => this.#hasAccount(accountId);
    this.update((draft) => {
      applyResponse(draft, { state, response, defaults, hasAccount });
      // Without a request it isn't known which accounts and chains were asked, so their status is
      // left as it is.
      if (read) applyStatus(draft, { request: read, errors: response.errors, hasAccount });
    });
    for (const accountId of keysOf(response.assetsBalance)) {
      // An asset counts as detected if it has a balance entry now and had none before. With A
      // before and A and B now, B is published, unless it is a default asset. Seeded and custom
      // assets have a zero entry already, so a later balance doesn't announce them.
      const assetIds = keysOf(this.state.assetsBalance[accountId]).filter(
        (assetId) => !state.assetsBalance[accountId]?.[assetId] && !defaults.isAlwaysListed(assetId),
      );
      if (assetIds.length > 0) this.messenger.publish('AssetsController:assetsDetected', { accountId, assetIds });
    }
  }

  /**
   * Builds a response that has an error for each chain and no balances, and applies it as if a
   * read of these accounts had failed. The amounts stay and only their status changes.
   */
  #markStale(accounts: InternalAccount[], chainIds: CaipChainId[]): void {
    const errors = Object.fromEntries(chainIds.map((chainId) => [chainId, 'Chain cannot be reached']));
    this.#apply({ errors }, buildDataRequest({ accounts, chainIds, enabledChains: chainIds }));
  }

  #seed(accounts: InternalAccount[], chainIds: CaipChainId[]): void {
    const { defaults, directory, nativeAssets } = this.#sources;
    const { assetsBalance, assetsInfo } = this.state;
    this.update((state) => {
      for (const account of accounts) {
        // The id of the coin is taken from what the account already holds and looked up only if
        // there is none, so that a chain doesn't get two entries for its coin.
        const coins = keysOf(assetsBalance[account.id]).filter(isNativeAsset);
        for (const chainId of getEnabledChainsForAccount(account, chainIds).filter((id) => chainIds.includes(id))) {
          const coin = coins.find((id) => getChainIdOfAsset(id) === chainId) ?? nativeAssets.getNativeAssetId(chainId);
          // If no coin is known for the chain, only its default tokens are seeded.
          for (const assetId of [...(coin ? [coin] : []), ...defaults.listOnChain(chainId)]) {
            const info = directory.describeAtOnce(assetId);
            // The coin's info follows its network, whose symbol the user can edit.
            const isOutdated = assetId === coin ? !isEqualJson(assetsInfo[assetId], info) : !assetsInfo[assetId];
            // Coin info is replaced when it differs, while token info is only filled in when
            // missing. If the directory has no description, the info stays as it is, but the asset
            // still gets its balance entry.
            if (info && isOutdated) state.assetsInfo[assetId] = info;
            state.assetsBalance[account.id] ??= {};
            state.assetsBalance[account.id]![assetId] ??= ZERO_BALANCE;
          }
        }
      }
    });
  }

  #forgetAccount(accountId: string): void {
    // Metadata, prices and hidden flags stay, because they are stored per asset and other accounts
    // can hold the same one.
    this.update((state) => {
      delete state.assetsBalance[accountId];
      delete state.balanceStatus[accountId];
      delete state.staleBalances[accountId];
      delete state.customAssets[accountId];
    });
  }

  #hasAccount(accountId: string): boolean {
    // Inherited keys don't count with Object.hasOwn, so an id such as "constructor" doesn't pass
    // as an account.
    return Object.hasOwn(this.messenger.call('AccountsController:getState').internalAccounts.accounts, accountId);
  }
}

function unhide({ assetPreferences }: Draft<AssetsControllerState>, assetId: CaipAssetType): void {
  // Removes just the flag, so that other preferences of the asset survive. If nothing else is
  // left, as when { hidden: true } becomes {}, the entry goes too. An asset without an entry
  // passes through unchanged.
  delete assetPreferences[assetId]?.hidden;
  if (Object.keys(assetPreferences[assetId] ?? {}).length === 0) delete assetPreferences[assetId];
}

/**
 * Takes an unknown value, because the declared types aren't enforced at runtime. An empty string
 * is rejected like a value of another type.
 */
function checkAccountId(operation: string, accountId: unknown): void {
  if (typeof accountId !== 'string' || !accountId) throw new Error(`AssetsController.${operation}: invalid account id`);
}

/**
 * Ids serve as plain string keys in the state, so two spellings of one asset would make two
 * entries. Normalizing here leads both to the same key, and an invalid id throws before the caller
 * has written anything.
 */
function readAssetId(operation: string, assetId: unknown): CaipAssetType {
  if (!isCaipAssetType(assetId))
    throw new Error(`AssetsController.${operation}: invalid CAIP-19 asset id "${String(assetId)}"`);
  return normalizeAssetId(assetId);
}
