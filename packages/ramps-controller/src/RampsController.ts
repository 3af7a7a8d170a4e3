import { BaseController, passOn } from '@nembra/controller-host';
import type {
  RampsBuyWidget,
  RampsCountry,
  RampsPaymentMethod,
  RampsProvider,
  RampsQuotesResponse,
  RampsTokensResponse,
  UserRegion,
} from './catalogue';
import { getDefaultRampsControllerState, getDefaultRegionResources } from './defaultState';
import { RegionNotServedError } from './errors';
import { findRegionFromCode, normalizeRegionCode } from './findRegionFromCode';
import { getInternalOrderCode, lastStep } from './getInternalOrderCode';
import { getHeadlessProviderAllowlist, isHeadlessAllProvidersEnabled } from './headlessProviders';
import { NativeProvider } from './NativeProvider';
import { OrderPoller } from './OrderPoller';
import {
  createPlaceholderOrder,
  isTerminalOrderStatus,
  type RampsOrder,
  type RampsOrderAnswer,
  RampsOrderStatus,
} from './orders';
import { getProvidersServingAsset, isNativeProvider, pickWidenedQuote, providerServesAsset } from './providerRules';
import { type ExecuteOptions, RequestExecutor, type ResourceType } from './RequestExecutor';
import {
  createCacheKey,
  DEFAULT_REQUEST_CACHE_MAX_SIZE,
  DEFAULT_REQUEST_CACHE_TTL,
  isCacheExpired,
  type RequestState,
  RequestStatus,
} from './requestCache';
import type { TransakDepositOrder } from './transakTypes';
import type {
  CacheOptions,
  RampsAction,
  RampsControllerMessenger,
  RampsControllerMethods,
  RampsControllerState,
  RampsFilters,
  RampsQuotesRequest,
} from './types';

const controllerName = 'RampsController';
const REGION_RESOURCES: readonly ResourceType[] = ['tokens', 'providers', 'paymentMethods'];
const QUOTES_TTL_MS = 15_000;
const NO_QUOTES: RampsQuotesResponse = { success: [], sorted: [], error: [], customActions: [] };

const fetched = { persist: false, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true };
const metadata = {
  userRegion: { ...fetched, persist: true, includeInStateLogs: true, includeInDebugSnapshot: true },
  // Purchases are private, so they are left out of logs and snapshots.
  orders: { ...fetched, persist: true },
  countries: fetched,
  providers: fetched,
  tokens: fetched,
  paymentMethods: fetched,
  requests: fetched,
  nativeProviders: fetched,
  providerAutoSelected: fetched,
};

export type RampsControllerOptions = {
  messenger: RampsControllerMessenger;
  state?: Partial<RampsControllerState>;
  requestCacheTTL?: number;
  requestCacheMaxSize?: number;
  /** Deletes the stored sign-in with the native provider. Only the app can access it. */
  forgetProviderToken?: () => Promise<void>;
};

/** Keeps the user's region, what can be bought and sold there, and every order until it ends. */
export class RampsController
  extends BaseController<typeof controllerName, RampsControllerState, RampsControllerMessenger>
  implements RampsControllerMethods
{
  readonly #cache: { ttl: number; maxSize: number };
  readonly #executor: RequestExecutor;
  readonly #poller: OrderPoller;
  readonly #forgetProviderToken: () => Promise<void>;
  #nativeProvider: NativeProvider | undefined;
  #initialisation: Promise<void> | undefined;
  /** Changes with the region: an answer from before a change is ignored, even if the user switches back. */
  #regionEra = 0;
  /** Changes when the wallet is reset. */
  #walletEra = 0;

  constructor({
    messenger,
    state,
    requestCacheTTL = DEFAULT_REQUEST_CACHE_TTL,
    requestCacheMaxSize = DEFAULT_REQUEST_CACHE_MAX_SIZE,
    forgetProviderToken = async () => {},
  }: RampsControllerOptions) {
    super({
      name: controllerName,
      metadata,
      messenger,
      state: { ...getDefaultRampsControllerState(), ...state, requests: {} },
    });
    this.#cache = { ttl: requestCacheTTL, maxSize: requestCacheMaxSize };
    this.#forgetProviderToken = forgetProviderToken;
    this.#executor = new RequestExecutor({
      ttl: requestCacheTTL,
      readEntry: (key) => this.state.requests[key],
      writeEntry: (key, entry) => this.#updateRequestState(key, entry),
      removeEntry: (key) => this.#changeRequests((requests) => delete requests[key]),
      setFlags: (resource, flags) =>
        this.update((draft) => {
          setFlags(draft[resource], flags);
        }),
    });
    this.#poller = new OrderPoller({
      list: () => this.state.orders,
      refresh: ({ provider, code, wallet }) => this.getOrder(provider, code, wallet),
      expire: (order) => this.#keepOrder({ ...order, status: RampsOrderStatus.IdExpired, idHasExpired: true }),
      tellOfChange: (change) => messenger.publish('RampsController:orderStatusChanged', change),
    });
    messenger.registerMethodActionHandlers(this, [
      'addOrder',
      'addPrecreatedOrder',
      'getBuyWidgetUrl',
      'getCountries',
      'getOrder',
      'getOrderFromCallback',
      'getPaymentMethods',
      'getProviders',
      'getQuotes',
      'getTokens',
      'init',
      'resetState',
      'setSelectedPaymentMethod',
      'setSelectedProvider',
      'setSelectedProviderForAsset',
      'setSelectedToken',
      'setUserRegion',
      'startOrderPolling',
      'stopOrderPolling',
      'transakCancelOrder',
      'transakClearAccessToken',
      'transakConfirmPayment',
      'transakCreateOrder',
      'transakCreateWidgetUrl',
      'transakFindOrders',
      'transakGeneratePaymentWidgetUrl',
      'transakGetBuyQuote',
      'transakGetIdProofUrl',
      'transakGetKycRequirement',
      'transakGetOrder',
      'transakGetUserDetails',
      'transakGetUserLimits',
      'transakLogout',
      'transakPatchUser',
      'transakRequestOtt',
      'transakSendUserOtp',
      'transakSetAccessToken',
      'transakSubmitSsnDetails',
      'transakVerifyUserOtp',
    ]);
  }

  override destroy(): void {
    this.stopOrderPolling();
    this.#executor.abort();
    super.destroy();
  }

  // Region and catalogue

  init(options: CacheOptions = {}): Promise<void> {
    if (this.#initialisation && !options.forceRefresh) return this.#initialisation;
    const run: Promise<void> = this.#runInit(options).catch((error) => {
      // A newer run must not be removed.
      if (this.#initialisation === run) this.#initialisation = undefined;
      throw error;
    });
    this.#initialisation = run;
    return run;
  }

  async #runInit(options: CacheOptions): Promise<void> {
    await this.getCountries({ ...options, forceRefresh: true });
    if (this.state.userRegion) return;
    const code = await this.messenger.call('RampsService:getGeolocation');
    if (!code) {
      throw new Error('Failed to fetch geolocation. Cannot initialize controller without valid region information.');
    }
    // The user may have chosen a region meanwhile.
    if (!this.state.userRegion) await this.setUserRegion(code, options);
  }

  async setUserRegion(regionCode: string, { forceRefresh = false }: CacheOptions = {}): Promise<UserRegion> {
    const code = normalizeRegionCode(regionCode);
    const { data: countries } = this.state.countries;
    if (!countries?.length) {
      this.#cleanupState();
      throw new Error('No countries found. Cannot set user region without valid country information.');
    }
    const region = findRegionFromCode(code, countries);
    if (!region) {
      this.#cleanupState();
      throw new RegionNotServedError(
        `Region "${code}" not found in countries data. Cannot set user region without valid country information.`,
      );
    }
    const isChanged = forceRefresh || code !== this.state.userRegion?.regionCode;
    if (isChanged) {
      this.#regionEra++;
      this.#executor.abort(REGION_RESOURCES);
    }
    this.update((state) => {
      if (isChanged) Object.assign(state, getDefaultRegionResources(), { providerAutoSelected: false });
      state.userRegion = region;
    });
    return region;
  }

  async getCountries(options: CacheOptions = {}): Promise<RampsCountry[]> {
    const countries = await this.executeRequest(
      createCacheKey('getCountries', []),
      () => this.messenger.call('RampsService:getCountries'),
      { ...options, resourceType: 'countries' },
    );
    this.update((state) => {
      state.countries.data = [...countries];
      const { userRegion } = state;
      if (userRegion) state.userRegion = findRegionFromCode(userRegion.regionCode, countries) ?? userRegion;
    });
    return countries;
  }

  async getTokens(
    region?: string,
    action: RampsAction = 'buy',
    { provider, ...options }: CacheOptions & { provider?: string | string[] } = {},
  ): Promise<RampsTokensResponse> {
    const code = this.#regionOrCurrent(region);
    const isCurrent = this.#watchRegion(code);
    const tokens = await this.executeRequest(
      createCacheKey('getTokens', [code, action, provider]),
      () => this.messenger.call('RampsService:getTokens', code, action, { provider }),
      { ...options, resourceType: 'tokens', isResultCurrent: isCurrent },
    );
    if (isCurrent()) {
      this.update((state) => {
        state.tokens.data = tokens;
      });
    }
    return tokens;
  }

  setSelectedToken(assetId?: string): void {
    if (!assetId) {
      this.update((state) => {
        state.tokens.selected = null;
      });
      return;
    }
    this.#requireRegion();
    const { data } = this.state.tokens;
    if (!data) throw new Error('Tokens not loaded. Cannot set selected token before tokens are fetched.');
    const token = [...data.allTokens, ...data.topTokens].find((one) => one.assetId === assetId);
    if (!token) throw new Error(`Token with asset ID "${assetId}" not found in available tokens.`);
    this.update((state) => {
      state.tokens.selected = token;
    });
  }

  async getProviders(
    region?: string,
    { provider, crypto, payments, ...options }: CacheOptions & RampsFilters = {},
  ): Promise<{ providers: RampsProvider[] }> {
    const code = this.#regionOrCurrent(region);
    const isCurrent = this.#watchRegion(code);
    const { providers } = await this.executeRequest(
      createCacheKey('getProviders', [code, provider, crypto, payments]),
      () => this.messenger.call('RampsService:getProviders', code, { provider, crypto, payments }),
      { ...options, resourceType: 'providers', isResultCurrent: isCurrent },
    );
    if (isCurrent()) {
      this.update((state) => {
        state.providers.data = providers;
      });
    }
    return { providers };
  }

  setSelectedProvider(
    provider: RampsProvider | string | null,
    { autoSelected = false }: { autoSelected?: boolean } = {},
  ): void {
    if (provider !== null) this.#requireRegion();
    const selected =
      typeof provider === 'string' ? this.state.providers.data.find(({ id }) => id === provider) : provider;
    if (selected === undefined) return;
    this.update((state) => {
      state.providers.selected = selected;
      state.providerAutoSelected = selected !== null && autoSelected;
    });
  }

  setSelectedProviderForAsset(assetId: string, options: { autoSelected?: boolean } = {}): boolean {
    const { data, selected } = this.state.providers;
    if (data.length === 0) return false;
    const current = data.find(({ id }) => id === selected?.id) ?? selected;
    if (providerServesAsset(current, assetId)) return false;
    const other = this.#listOffered(data).find((one) => one.id !== selected?.id && providerServesAsset(one, assetId));
    if (!other) return false;
    this.setSelectedProvider(other, { autoSelected: true, ...options });
    return true;
  }

  async getPaymentMethods(
    region?: string,
    { assetId, provider, ...options }: CacheOptions & { assetId?: string; provider?: string } = {},
  ): Promise<{ payments: RampsPaymentMethod[] }> {
    const code = this.#regionOrCurrent(region);
    const asset = assetId ?? this.state.tokens.selected?.assetId ?? '';
    const providerId = provider ?? this.state.providers.selected?.id ?? '';
    const isRegionCurrent = this.#watchRegion(code);
    const isCurrent = () =>
      isRegionCurrent() &&
      (this.state.tokens.selected?.assetId ?? '') === asset &&
      (this.state.providers.selected?.id ?? '') === providerId;
    const answer = await this.executeRequest(
      createCacheKey('getPaymentMethods', [code, asset, providerId]),
      () =>
        this.messenger.call('RampsService:getPaymentMethods', { region: code, assetId: asset, provider: providerId }),
      { ...options, resourceType: 'paymentMethods', isResultCurrent: isCurrent },
    );
    if (isCurrent()) {
      const { payments } = answer;
      this.update(({ paymentMethods }) => {
        const isStillOffered = payments.some(({ id }) => id === paymentMethods.selected?.id);
        paymentMethods.data = payments;
        if (!isStillOffered) paymentMethods.selected = payments[0] ?? null;
      });
    }
    return answer;
  }

  setSelectedPaymentMethod(paymentMethod?: RampsPaymentMethod | string | null): void {
    const selected =
      typeof paymentMethod === 'string'
        ? this.state.paymentMethods.data.find(({ id }) => id === paymentMethod)
        : paymentMethod;
    this.update((state) => {
      state.paymentMethods.selected = selected ?? null;
    });
  }

  // Quotes

  async getQuotes(request: RampsQuotesRequest): Promise<RampsQuotesResponse> {
    const region = this.#regionOrCurrent(request.region);
    const fiat = (request.fiat ?? this.#requireRegion().country.currency ?? '').toLowerCase();
    if (!fiat) throw new Error('The region has no currency to pay in');
    if (request.providers?.length) return this.#askForQuotes({ ...request, region, fiat });

    const { assetId, amount } = request;
    const { enabled, allowlist } = this.#resolveAllProvidersFlag();
    if (!enabled) {
      const providers = await this.#resolveProviderIdsForQuote({ assetId, region, restrictToKnownOrNative: true });
      if (providers.length === 0) return NO_QUOTES;
      const answer = await this.#askForQuotes({ ...request, region, fiat, providers });
      return { ...answer, success: answer.success.slice(0, 1) };
    }
    const { supporting } = await this.#getSupportingProvidersForRegion({ assetId, region });
    if (supporting.length === 0) return NO_QUOTES;
    const providers = supporting.map(({ id }) => id);
    const answer = await this.#askForQuotes({ ...request, region, fiat, providers });
    const quote = pickWidenedQuote(answer, { amount, fiat, providers: supporting, allowlist });
    return { ...answer, success: quote ? [quote] : [] };
  }

  #askForQuotes({
    forceRefresh,
    ttl = QUOTES_TTL_MS,
    ...request
  }: RampsQuotesRequest & { region: string; fiat: string }): Promise<RampsQuotesResponse> {
    const { region, fiat, assetId, amount, walletAddress, paymentMethods, providers, redirectUrl, action } = request;
    const asked = [region, fiat, assetId, amount, walletAddress, paymentMethods, providers, redirectUrl, action];
    return this.executeRequest(
      createCacheKey('getQuotes', asked),
      () => this.messenger.call('RampsService:getQuotes', request),
      { forceRefresh, ttl },
    );
  }

  getBuyWidgetUrl(buyUrl: string): Promise<RampsBuyWidget> {
    return this.messenger.call('RampsService:getBuyWidgetUrl', buyUrl);
  }

  #resolveAllProvidersFlag(): { enabled: boolean; allowlist?: string[] } {
    try {
      const flags = this.messenger.call('RemoteFeatureFlagController:getState');
      return { enabled: isHeadlessAllProvidersEnabled(flags), allowlist: getHeadlessProviderAllowlist(flags) };
    } catch {
      return { enabled: false };
    }
  }

  async #getSupportingProvidersForRegion({
    assetId,
    region,
  }: {
    assetId: string;
    region: string;
  }): Promise<{ supporting: RampsProvider[]; all: RampsProvider[] }> {
    const code = normalizeRegionCode(region);
    const { data } = this.state.providers;
    const isLoaded = code === this.state.userRegion?.regionCode && data.length > 0;
    const all = this.#listOffered(isLoaded ? data : (await this.getProviders(code)).providers);
    return { supporting: getProvidersServingAsset(all, assetId), all };
  }

  /** The providers with completed orders of the user, latest first. */
  #getPreferredProviderIdsFromOrders(): string[] {
    const completed = this.state.orders
      .filter(({ status, provider }) => status === RampsOrderStatus.Completed && provider?.id)
      .sort((one, other) => other.createdAt - one.createdAt);
    return [...new Set(completed.map(({ provider }) => provider?.id ?? ''))];
  }

  async #resolveProviderIdsForQuote({
    assetId,
    region,
    preferredProviderIds = this.#getPreferredProviderIdsFromOrders(),
    restrictToKnownOrNative,
  }: {
    assetId: string;
    region: string;
    preferredProviderIds?: string[];
    restrictToKnownOrNative: boolean;
  }): Promise<string[]> {
    const { supporting, all } = await this.#getSupportingProvidersForRegion({ assetId, region });
    if (!restrictToKnownOrNative && supporting.length === 0) return all.map(({ id }) => id);
    const ids = new Set(supporting.map(({ id }) => id));
    const known = [this.state.providers.selected?.id, ...preferredProviderIds].find((id) => id && ids.has(id));
    if (known) return [known];
    const other = supporting.find(isNativeProvider) ?? (restrictToKnownOrNative ? undefined : supporting[0]);
    return other ? [other.id] : [];
  }

  // Orders

  addOrder(order: RampsOrder): void {
    this.#keepOrder(order);
  }

  addPrecreatedOrder({
    orderId,
    ...order
  }: {
    orderId: string;
    providerCode: string;
    walletAddress: string;
    chainId?: string;
  }): void {
    const code = getInternalOrderCode(orderId);
    const stored = code && this.#findOrder({ providerOrderId: code, provider: { id: order.providerCode } });
    if (!code || (stored && stored.status !== RampsOrderStatus.Precreated)) return;
    this.#keepOrder(createPlaceholderOrder({ code, ...order }));
  }

  async getOrder(providerCode: string, orderId: string, walletAddress: string): Promise<RampsOrder> {
    const era = this.#walletEra;
    const orderCode = getInternalOrderCode(orderId);
    const answer = await this.messenger.call('RampsService:getOrder', providerCode, orderCode, walletAddress);
    const order = this.#completeOrder(answer, { providerCode, orderCode, walletAddress });
    if (era !== this.#walletEra) return order;
    return this.#dropRenamedPlaceholder({ id: answer.id, providerCode, orderCode }) ?? this.#keepOrder(order);
  }

  /**
   * The checkout may have returned with the provider's own code before the order was fetched. Then there are two
   * entries, and the placeholder is removed.
   */
  #dropRenamedPlaceholder(asked: { id?: string; providerCode: string; orderCode: string }): RampsOrder | undefined {
    const provider = { id: asked.providerCode };
    const placeholder = this.#findOrder({ providerOrderId: asked.orderCode, provider });
    const known = asked.id ? this.#findOrder({ id: asked.id, provider }) : undefined;
    if (!known || known === placeholder || placeholder?.status !== RampsOrderStatus.Precreated) return undefined;
    const orders = this.state.orders.filter((order) => order !== placeholder);
    this.update((state) => {
      state.orders = orders;
    });
    return known;
  }

  async getOrderFromCallback(providerCode: string, callbackUrl: string, walletAddress: string): Promise<RampsOrder> {
    const answer = await this.messenger.call(
      'RampsService:getOrderFromCallback',
      providerCode,
      callbackUrl,
      walletAddress,
    );
    return this.#completeOrder(answer, { providerCode, orderCode: answer.id ?? '', walletAddress });
  }

  startOrderPolling(): void {
    this.#poller.start();
  }

  stopOrderPolling(): void {
    this.#poller.stop();
  }

  /** Fills in what the API left out, from the stored order. */
  #completeOrder(
    answer: RampsOrderAnswer,
    { providerCode, orderCode, walletAddress }: { providerCode: string; orderCode: string; walletAddress: string },
  ): RampsOrder {
    const code = getInternalOrderCode({ id: answer.id, providerOrderId: orderCode });
    const provider = { id: providerCode };
    const known = this.#findOrder({ id: answer.id, providerOrderId: code, provider });
    const before = known ?? createPlaceholderOrder({ code, providerCode, walletAddress });
    return {
      ...before,
      ...withoutAbsent(answer),
      // Later requests must go to the provider that answered, even if the answer names another one.
      provider: answer.provider && isSameProvider(answer.provider, provider) ? answer.provider : before.provider,
      walletAddress: answer.walletAddress || walletAddress,
      providerOrderId: known?.providerOrderId ?? code,
    };
  }

  /**
   * Finds the stored order. Two providers may use the same code, so the provider must match too. If a provider has
   * renamed an order, it is found by its id.
   */
  #findOrder({ id, providerOrderId, provider }: OrderReference): RampsOrder | undefined {
    const code = getInternalOrderCode({ id, providerOrderId });
    const candidates = this.state.orders.filter((order) => isSameProvider(order.provider, provider));
    return (
      candidates.find((order) => getInternalOrderCode(order) === code) ??
      (id ? candidates.find((order) => lastStep(order.id) === lastStep(id)) : undefined)
    );
  }

  #keepOrder(order: RampsOrder): RampsOrder {
    const stored = this.#findOrder(order);
    // A slow answer must not reopen an order that was reported as ended, or turn a running one back into a checkout,
    // whose changes are not reported.
    if (stored && isStepBack(stored.status, order.status)) return stored;
    const providerOrderId = stored?.providerOrderId ?? getInternalOrderCode(order);
    // Bank details are not stored; they are fetched again when they are shown.
    const { paymentDetails: _notKept, ...fields } = order as TransakDepositOrder;
    const kept: RampsOrder = { ...stored, ...(withoutAbsent(fields) as RampsOrder), providerOrderId };
    // An abandoned checkout is not a purchase.
    if (stored?.status === RampsOrderStatus.Precreated && kept.status === RampsOrderStatus.IdExpired) {
      kept.excludeFromPurchases = true;
    }
    const index = stored ? this.state.orders.indexOf(stored) : -1;
    this.update(({ orders }) => {
      if (index < 0) orders.push(kept);
      else orders[index] = kept;
    });
    return kept;
  }

  // The native provider

  readonly transakCancelOrder = passOn(() => this.#native, 'transakCancelOrder');
  readonly transakClearAccessToken = passOn(() => this.#native, 'transakClearAccessToken');
  readonly transakConfirmPayment = passOn(() => this.#native, 'transakConfirmPayment');
  readonly transakCreateOrder = passOn(() => this.#native, 'transakCreateOrder');
  readonly transakCreateWidgetUrl = passOn(() => this.#native, 'transakCreateWidgetUrl');
  readonly transakFindOrders = passOn(() => this.#native, 'transakFindOrders');
  readonly transakGeneratePaymentWidgetUrl = passOn(() => this.#native, 'transakGeneratePaymentWidgetUrl');
  readonly transakGetBuyQuote = passOn(() => this.#native, 'transakGetBuyQuote');
  readonly transakGetIdProofUrl = passOn(() => this.#native, 'transakGetIdProofUrl');
  readonly transakGetKycRequirement = passOn(() => this.#native, 'transakGetKycRequirement');
  readonly transakGetOrder = passOn(() => this.#native, 'transakGetOrder');
  readonly transakGetUserDetails = passOn(() => this.#native, 'transakGetUserDetails');
  readonly transakGetUserLimits = passOn(() => this.#native, 'transakGetUserLimits');
  readonly transakLogout = passOn(() => this.#native, 'transakLogout');
  readonly transakPatchUser = passOn(() => this.#native, 'transakPatchUser');
  readonly transakRequestOtt = passOn(() => this.#native, 'transakRequestOtt');
  readonly transakSendUserOtp = passOn(() => this.#native, 'transakSendUserOtp');
  readonly transakSetAccessToken = passOn(() => this.#native, 'transakSetAccessToken');
  readonly transakSubmitSsnDetails = passOn(() => this.#native, 'transakSubmitSsnDetails');
  readonly transakVerifyUserOtp = passOn(() => this.#native, 'transakVerifyUserOtp');

  get #native(): NativeProvider {
    this.#nativeProvider ??= new NativeProvider({
      messenger: this.messenger,
      orders: {
        list: () => this.state.orders,
        find: (order) => this.#findOrder(order),
        complete: (answer, asked) => this.#completeOrder(answer, asked),
        keep: (order) => this.#keepOrder(order),
      },
      getState: () => this.state.nativeProviders.transak,
      update: (change) =>
        this.update(({ nativeProviders }) => {
          change(nativeProviders.transak);
        }),
      forgetToken: this.#forgetProviderToken,
    });
    return this.#nativeProvider;
  }

  // Shared

  resetState(): void {
    this.#walletEra++;
    this.#regionEra++;
    this.#executor.abort();
    this.#poller.forget();
    this.#native.reset();
    this.update((state) => {
      const { nativeProviders, orders } = getDefaultRampsControllerState();
      Object.assign(state, getDefaultRegionResources(), {
        nativeProviders,
        orders,
        requests: {},
        providerAutoSelected: false,
      });
    });
  }

  /** Returns the cached answer or joins a running request; otherwise sends a new one. */
  executeRequest<Data>(key: string, fetch: () => Promise<Data>, options?: ExecuteOptions): Promise<Data> {
    return this.#executor.execute(key, fetch, options);
  }

  #updateRequestState(key: string, entry: RequestState): void {
    const { ttl, maxSize } = this.#cache;
    this.#changeRequests((requests) => {
      requests[key] = entry;
      for (const [name, one] of Object.entries(requests)) {
        if (one.status === RequestStatus.SUCCESS && isCacheExpired(one, ttl)) delete requests[name];
      }
      const byAge = Object.entries(requests).sort(
        ([, one], [, other]) => (one.timestamp || 0) - (other.timestamp || 0),
      );
      for (const [name] of byAge.slice(0, Math.max(0, byAge.length - maxSize))) delete requests[name];
    });
  }

  #changeRequests(change: (requests: Record<string, RequestState>) => unknown): void {
    const requests = { ...this.state.requests };
    change(requests);
    this.update((state) => {
      state.requests = requests;
    });
  }

  /** Aborts the region's requests. The region and the orders stay, in case the change fails. */
  #cleanupState(): void {
    this.#executor.abort(REGION_RESOURCES);
  }

  #requireRegion(): UserRegion {
    const { userRegion } = this.state;
    if (!userRegion) throw new Error('No region is set. Set the user region first.');
    return userRegion;
  }

  #regionOrCurrent(region?: string): string {
    return normalizeRegionCode(region ?? this.#requireRegion().regionCode);
  }

  /** Returns a function that tells whether an answer for a region may still be stored. */
  #watchRegion(code: string): () => boolean {
    const era = this.#regionEra;
    return () => era === this.#regionEra && (this.state.userRegion?.regionCode ?? code) === code;
  }

  /** The native provider needs an API key, so it is not offered without one. */
  #listOffered(providers: readonly RampsProvider[]): RampsProvider[] {
    const hasKey = this.#native.hasKey();
    return providers.filter((provider) => hasKey || !isNativeProvider(provider));
  }
}

type OrderReference = { id?: string; providerOrderId?: string; provider?: { id: string } };

/** Compares provider ids, with or without their path. An order without a provider matches any. */
function isSameProvider(one: { id: string } | undefined, other: { id: string } | undefined): boolean {
  return !one?.id || !other?.id || lastStep(one.id).toLowerCase() === lastStep(other.id).toLowerCase();
}

function isStepBack(from: RampsOrderStatus, to: RampsOrderStatus): boolean {
  const isUnderWay = from === RampsOrderStatus.Created || from === RampsOrderStatus.Pending;
  return (
    (isTerminalOrderStatus(from) && !isTerminalOrderStatus(to)) || (isUnderWay && to === RampsOrderStatus.Precreated)
  );
}

function setFlags(
  resource: { isLoading: boolean; error: string | null; errorKey?: string },
  { isLoading, error, errorKey }: { isLoading: boolean; error?: string | null; errorKey?: string | null },
): void {
  resource.isLoading = isLoading;
  if (error === undefined) return;
  resource.error = error;
  if (errorKey) resource.errorKey = errorKey;
  else delete resource.errorKey;
}

/** Removes undefined fields, which would overwrite known values. */
function withoutAbsent<Fields extends object>(fields: Fields): Partial<Fields> {
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)) as Partial<Fields>;
}
