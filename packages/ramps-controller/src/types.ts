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
  /** One for each internal order code. */
  orders: RampsOrder[];
  /** False where the user has chosen the provider, or none is. */
  providerAutoSelected: boolean;
};

export type RequestOptions = {
  forceRefresh?: boolean;
  /** How old an answer may be that is given again. */
  ttl?: number;
};

export type RampsFilters = { provider?: string | string[]; crypto?: string | string[]; payments?: string | string[] };

export type RampsQuotesRequest = RequestOptions & {
  assetId: string;
  /** In the region's currency. */
  amount: number;
  walletAddress: string;
  redirectUrl?: string;
  /** Payment method ids. */
  paymentMethods?: string[];
  /** Provider ids. Without them one quote at most comes back: that of the provider that suits best. */
  providers?: string[];
  /** The user's when absent. */
  region?: string;
  fiat?: string;
  action?: RampsAction;
};

/** What the wallet's own screens ask of the native provider. */
export type NativeProviderMethods = {
  transakSetAccessToken(token: TransakAccessToken): void;
  transakClearAccessToken(): void;
  /** Sends a code to the mail address, and gives what `transakVerifyUserOtp` takes back. */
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
  /** The page where the provider looks at the user's papers. */
  transakGetIdProofUrl(quoteId: string): Promise<string>;
  transakRequestOtt(): Promise<string>;
  transakCreateOrder(quoteId: string, walletAddress: string, paymentMethod: string): Promise<TransakDepositOrder>;
  transakGetOrder(orderId: string, walletAddress: string): Promise<TransakDepositOrder>;
  /**
   * Takes up what was paid on the provider's page while nobody could hear of it: the app was closed, or the user
   * went back. Tells whether all open orders are known now.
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
  init(options?: RequestOptions): Promise<void>;
  setUserRegion(regionCode: string, options?: RequestOptions): Promise<UserRegion>;
  getCountries(options?: RequestOptions): Promise<RampsCountry[]>;
  getTokens(
    region?: string,
    action?: RampsAction,
    options?: RequestOptions & { provider?: string | string[] },
  ): Promise<RampsTokensResponse>;
  setSelectedToken(assetId?: string): void;
  getProviders(region?: string, options?: RequestOptions & RampsFilters): Promise<{ providers: RampsProvider[] }>;
  setSelectedProvider(provider: RampsProvider | string | null, options?: { autoSelected?: boolean }): void;
  /** Chooses a provider that serves the asset, if the chosen one does not. */
  setSelectedProviderForAsset(assetId: string, options?: { autoSelected?: boolean }): boolean;
  getPaymentMethods(
    region?: string,
    options?: RequestOptions & { assetId?: string; provider?: string },
  ): Promise<{ payments: RampsPaymentMethod[] }>;
  setSelectedPaymentMethod(paymentMethod?: RampsPaymentMethod | string | null): void;
  getQuotes(request: RampsQuotesRequest): Promise<RampsQuotesResponse>;
  /** Where a quote's checkout is, from its `buyURL`. */
  getBuyWidgetUrl(buyUrl: string): Promise<RampsBuyWidget>;

  addOrder(order: RampsOrder): void;
  /** Keeps an order in mind before its provider knows it, so that it is found again after the app was closed. */
  addPrecreatedOrder(order: { orderId: string; providerCode: string; walletAddress: string; chainId?: string }): void;
  /** Reads an order and keeps it. It tells nobody of a changed status; the caller does. */
  getOrder(providerCode: string, orderCode: string, walletAddress: string): Promise<RampsOrder>;
  /** The order behind the address to which a provider has sent the user back. It is not kept yet. */
  getOrderFromCallback(providerCode: string, callbackUrl: string, walletAddress: string): Promise<RampsOrder>;
  startOrderPolling(): void;
  stopOrderPolling(): void;

  /** Forgets all that belongs to the wallet. */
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
    request: Omit<RampsQuotesRequest, 'region' | 'fiat' | keyof RequestOptions> & { region: string; fiat: string },
  ): Promise<RampsQuotesResponse>;
  getBuyWidgetUrl(buyUrl: string): Promise<RampsBuyWidget>;
  getOrder(provider: string, orderCode: string, wallet?: string): Promise<RampsOrderAnswer>;
  getOrderFromCallback(provider: string, callbackUrl: string, wallet?: string): Promise<RampsOrderAnswer>;
  /** Where a provider sends the user when a checkout ends. */
  getDefaultRedirectCallbackUrl(): string;
};
export type RampsServiceActions = ActionsOf<'RampsService', RampsServiceMethods>;
export type RampsServiceMessenger = Messenger<'RampsService', RampsServiceActions | AuthenticationControllerActions>;

export type RampsControllerMessenger = Messenger<
  'RampsController',
  RampsControllerActions | RampsServiceActions | TransakServiceActions | RemoteFeatureFlagControllerActions,
  RampsControllerEvents
>;
