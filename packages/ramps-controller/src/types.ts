import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  EventsOf,
  Messenger,
} from '@nembra/controller-host';
import type { AuthenticationControllerActions } from '@nembra/profile-sync-controller';
import type { RemoteFeatureFlagControllerActions } from '@nembra/remote-feature-flag-controller';
import type {
  RampsBuyWidget,
  RampsCountry,
  RampsPaymentMethod,
  RampsProvider,
  RampsQuotesResponse,
  RampsToken,
  RampsTokensResponse,
  UserRegion,
} from './catalogue';
import type { RampsOrder, RampsOrderAnswer, RampsOrderStatus } from './orders';
import type { RequestState } from './requestCache';
import type {
  TransakAccessToken,
  TransakBuyQuote,
  TransakDepositOrder,
  TransakKycRequirement,
  TransakServiceActions,
  TransakUserDetails,
  TransakUserLimits,
  TransakUserPatch,
} from './transakTypes';

export type RampsAction = 'buy' | 'sell';

export type ResourceState<Data, Selected = never> = {
  data: Data;
  isLoading: boolean;
  error: string | null;
  errorKey?: string;
} & ([Selected] extends [never] ? unknown : { selected: Selected | null });

export type TransakState = {
  isAuthenticated: boolean;
  userDetails: ResourceState<TransakUserDetails | null>;
  buyQuote: ResourceState<TransakBuyQuote | null>;
  kycRequirement: ResourceState<TransakKycRequirement | null>;
};

export type RampsControllerState = {
  userRegion: UserRegion | null;
  countries: ResourceState<RampsCountry[]>;
  providers: ResourceState<RampsProvider[], RampsProvider>;
  tokens: ResourceState<RampsTokensResponse | null, RampsToken>;
  paymentMethods: ResourceState<RampsPaymentMethod[], RampsPaymentMethod>;
  requests: Record<string, RequestState>;
  nativeProviders: { transak: TransakState };
  /** One entry for each internal order code. */
  orders: RampsOrder[];
  /** False if the user has chosen the provider, or if there is none. */
  providerAutoSelected: boolean;
};

export type CacheOptions = {
  forceRefresh?: boolean;
  /** The maximum age of a cached answer, in milliseconds. */
  ttl?: number;
};

export type RampsFilters = { provider?: string | string[]; crypto?: string | string[]; payments?: string | string[] };

export type RampsQuotesRequest = CacheOptions & {
  assetId: string;
  /** In the region's currency. */
  amount: number;
  walletAddress: string;
  redirectUrl?: string;
  /** Payment method ids. */
  paymentMethods?: string[];
  /** Provider ids. If absent, at most one quote is returned, from the most suitable provider. */
  providers?: string[];
  /** The user's region if absent. */
  region?: string;
  fiat?: string;
  action?: RampsAction;
};

/** What the wallet's own screens ask of the native provider. */
export type NativeProviderMethods = {
  transakSetAccessToken(token: TransakAccessToken): void;
  transakClearAccessToken(): void;
  /** Sends a code by e-mail, and returns the token for `transakVerifyUserOtp`. */
  transakSendUserOtp(email: string): Promise<{ stateToken: string }>;
  transakVerifyUserOtp(email: string, otp: string, stateToken: string): Promise<TransakAccessToken>;
  transakLogout(): Promise<unknown>;
  transakGetUserDetails(): Promise<TransakUserDetails>;
  transakGetBuyQuote(
    fiatCurrencyId: string,
    cryptoCurrencyId: string,
    chainId: string,
    paymentMethod: string,
    fiatAmount: string,
  ): Promise<TransakBuyQuote>;
  transakGetKycRequirement(quoteId: string): Promise<TransakKycRequirement>;
  transakPatchUser(data: TransakUserPatch): Promise<unknown>;
  transakSubmitSsnDetails(ssn: string, quoteId: string): Promise<unknown>;
  /** The page where the provider checks the user's identity documents. */
  transakGetIdProofUrl(quoteId: string): Promise<string>;
  transakRequestOtt(): Promise<string>;
  transakCreateOrder(quoteId: string, walletAddress: string, paymentMethod: string): Promise<TransakDepositOrder>;
  transakGetOrder(orderId: string, walletAddress: string): Promise<TransakDepositOrder>;
  /**
   * Fetches orders that were paid on the provider's page while the app was closed, or after the user had left the
   * page. Returns whether all open orders are known now.
   */
  transakFindOrders(walletAddress: string): Promise<boolean>;
  transakGetUserLimits(fiatCurrency: string, paymentMethod: string, kycType: string): Promise<TransakUserLimits>;
  transakConfirmPayment(orderId: string, paymentMethod: string): Promise<unknown>;
  transakCancelOrder(orderId: string): Promise<void>;
  transakGeneratePaymentWidgetUrl(
    ott: string,
    quote: TransakBuyQuote,
    walletAddress: string,
    extraParams?: Record<string, string>,
  ): string;
  transakCreateWidgetUrl(
    quote: TransakBuyQuote,
    walletAddress: string,
    extraParams?: Record<string, string>,
  ): Promise<string>;
};

export type RampsControllerMethods = NativeProviderMethods & {
  init(options?: CacheOptions): Promise<void>;
  setUserRegion(regionCode: string, options?: CacheOptions): Promise<UserRegion>;
  getCountries(options?: CacheOptions): Promise<RampsCountry[]>;
  getTokens(
    region?: string,
    action?: RampsAction,
    options?: CacheOptions & { provider?: string | string[] },
  ): Promise<RampsTokensResponse>;
  setSelectedToken(assetId?: string): void;
  getProviders(region?: string, options?: CacheOptions & RampsFilters): Promise<{ providers: RampsProvider[] }>;
  setSelectedProvider(provider: RampsProvider | string | null, options?: { autoSelected?: boolean }): void;
  /** Selects a provider that offers the asset, unless the current one does. */
  setSelectedProviderForAsset(assetId: string, options?: { autoSelected?: boolean }): boolean;
  getPaymentMethods(
    region?: string,
    options?: CacheOptions & { assetId?: string; provider?: string },
  ): Promise<{ payments: RampsPaymentMethod[] }>;
  setSelectedPaymentMethod(paymentMethod?: RampsPaymentMethod | string | null): void;
  getQuotes(request: RampsQuotesRequest): Promise<RampsQuotesResponse>;
  /** Returns the checkout of a quote, from its `buyURL`. */
  getBuyWidgetUrl(buyUrl: string): Promise<RampsBuyWidget>;

  addOrder(order: RampsOrder): void;
  /** Stores an order before its provider knows it, so that it can be found after the app was closed. */
  addPrecreatedOrder(order: { orderId: string; providerCode: string; walletAddress: string; chainId?: string }): void;
  /** Fetches and stores an order. It does not report a changed status; the caller does. */
  getOrder(providerCode: string, orderCode: string, walletAddress: string): Promise<RampsOrder>;
  /** Returns the order for the URL that a provider has sent the user back to, without storing it. */
  getOrderFromCallback(providerCode: string, callbackUrl: string, walletAddress: string): Promise<RampsOrder>;
  startOrderPolling(): void;
  stopOrderPolling(): void;

  /** Deletes everything that belongs to the wallet. */
  resetState(): void;
};

export type RampsControllerActions =
  | ControllerGetStateAction<'RampsController', RampsControllerState>
  | ActionsOf<'RampsController', RampsControllerMethods>;
export type OrderStatusChange = { order: RampsOrder; previousStatus: RampsOrderStatus };
export type RampsControllerEvents =
  | ControllerStateChangeEvent<'RampsController', RampsControllerState>
  | EventsOf<'RampsController', { orderStatusChanged: [change: OrderStatusChange] }>;

export type RampsServiceMethods = {
  getGeolocation(): Promise<string>;
  getCountries(): Promise<RampsCountry[]>;
  getTokens(
    region: string,
    action?: RampsAction,
    options?: { provider?: string | string[] },
  ): Promise<RampsTokensResponse>;
  getProviders(region: string, filters?: RampsFilters): Promise<{ providers: RampsProvider[] }>;
  getPaymentMethods(request: {
    region: string;
    assetId: string;
    provider: string;
  }): Promise<{ payments: RampsPaymentMethod[] }>;
  getQuotes(
    request: Omit<RampsQuotesRequest, 'region' | 'fiat' | keyof CacheOptions> & { region: string; fiat: string },
  ): Promise<RampsQuotesResponse>;
  getBuyWidgetUrl(buyUrl: string): Promise<RampsBuyWidget>;
  getOrder(provider: string, orderCode: string, wallet?: string): Promise<RampsOrderAnswer>;
  getOrderFromCallback(provider: string, callbackUrl: string, wallet?: string): Promise<RampsOrderAnswer>;
  /** The URL that a provider opens when a checkout ends. */
  getDefaultRedirectCallbackUrl(): string;
};
export type RampsServiceActions = ActionsOf<'RampsService', RampsServiceMethods>;
export type RampsServiceMessenger = Messenger<'RampsService', RampsServiceActions | AuthenticationControllerActions>;

export type RampsControllerMessenger = Messenger<
  'RampsController',
  RampsControllerActions | RampsServiceActions | TransakServiceActions | RemoteFeatureFlagControllerActions,
  RampsControllerEvents
>;
