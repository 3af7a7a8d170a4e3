/*
 * Describes the data exchanged with the native provider and the methods of the service that talks
 * to it. A purchase runs through these types in order: an e-mailed code gives an access token, a
 * quote gives a `quoteId`, the KYC requirement for that quote shows what is still missing, and an
 * order is created from the quote. The action and messenger types at the end are derived from the
 * method list, so a method added there also becomes callable through the messenger.
 */
import type { ActionsOf, Messenger } from '@nembra/controller-host';
import type { AuthenticationControllerActions } from '@nembra/profile-sync-controller';
import type { RampsOrder, RampsOrderAnswer } from './orders';

export type TransakAccessToken = {
  accessToken: string;
  /** In seconds. */
  ttl: number;
  /** When the provider issued the token. A string after it was read from storage. */
  created: Date | string | number;
};

/**
 * `quoteId` ties the later steps together: the KYC requirement, the identity checks and the order
 * all refer to it.
 */
export type TransakBuyQuote = {
  quoteId: string;
  fiatAmount: number;
  fiatCurrency: string;
  /** In whole units. */
  cryptoAmount: number;
  cryptoCurrency: string;
  network: string;
  paymentMethod: string;
  conversionPrice?: number;
  totalFee?: number;
  feeBreakdown?: { id?: string; name?: string; value?: number }[];
};

/**
 * Null means that the provider sent no value, while an absent field was missing or unreadable.
 * Both have to be handled.
 */
export type TransakUserDetails = {
  id: string;
  email?: string;
  firstName?: string | null;
  lastName?: string | null;
  mobileNumber?: string | null;
  dob?: string | null;
  address?: Record<string, unknown> | null;
  kyc?: { status?: string; type?: string | null } | null;
  isKycApproved?: boolean;
};

/** What the provider still needs to know about the user before this purchase. */
export type TransakKycRequirement = {
  /** "APPROVED", "NOT_SUBMITTED", "ADDITIONAL_FORMS_REQUIRED", "SUBMITTED" or "REJECTED". */
  status: string;
  kycType: string;
  formsRequired?: { type: string }[];
  isAllowedToPlaceOrder: boolean;
};

/**
 * Either half can be sent alone, but personal details go as a complete set of four.
 */
export type TransakUserPatch = {
  personalDetails?: { firstName: string; lastName: string; mobileNumber: string; dob: string };
  addressDetails?: {
    addressLine1: string;
    addressLine2?: string;
    state?: string;
    city: string;
    postCode: string;
    countryCode: string;
  };
};

/** The remaining limits by period in days: "1", "30" and "365". */
export type TransakUserLimits = { remaining?: Record<string, number> };

export type TransakPaymentDetails = { fiatCurrency?: string; paymentMethod?: string; fields?: TransakPaymentField[] };
export type TransakPaymentField = { name: string; id?: string; value: string };

export type TransakDepositOrder = RampsOrder & { paymentDetails?: TransakPaymentDetails[] };
/**
 * What the service returns for an order. Here `id` is certain, whereas the order schema leaves it
 * optional.
 */
export type TransakOrderAnswer = RampsOrderAnswer & { id: string; paymentDetails?: TransakPaymentDetails[] };

/** The provider's own ids for the app's; an absent one is not sold there. */
export type TransakTranslation = {
  fiatCurrency?: string;
  cryptoCurrency?: string;
  network?: string;
  paymentMethod?: string;
};

export type TransakServiceMethods = {
  setApiKey(apiKey: string | null): void;
  /**
   * Calls on behalf of the user, such as `getUserDetails`, are rejected until a token is set, and
   * again once its `ttl` has passed.
   */
  setAccessToken(token: TransakAccessToken): void;
  clearAccessToken(): void;
  /**
   * The returned `stateToken` must be passed to `verifyUserOtp` together with the code from the
   * e-mail.
   */
  sendUserOtp(email: string): Promise<{ stateToken: string }>;
  /**
   * Not repeated after a failure, unlike other requests.
   */
  verifyUserOtp(email: string, otp: string, stateToken: string): Promise<TransakAccessToken>;
  /**
   * A 401 from the provider counts as success, since the session is already over. After a server
   * error such as 500 the token is kept.
   */
  logout(): Promise<unknown>;
  getUserDetails(): Promise<TransakUserDetails>;
  /**
   * The amount goes in as text, while the quote returns its amounts as numbers.
   */
  getBuyQuote(
    fiatCurrencyId: string,
    cryptoCurrencyId: string,
    chainId: string,
    paymentMethod: string,
    fiatAmount: string,
  ): Promise<TransakBuyQuote>;
  getKycRequirement(quoteId: string): Promise<TransakKycRequirement>;
  /**
   * A refusal because the phone number is taken can be recognised with
   * `isTransakPhoneRegisteredError`.
   */
  patchUser(data: TransakUserPatch): Promise<unknown>;
  submitSsnDetails(ssn: string, quoteId: string): Promise<unknown>;
  getIdProofUrl(quoteId: string): Promise<string>;
  requestOtt(): Promise<string>;
  /** Cancels the user's open order first, unless it is one of the paid ones. */
  createOrder(
    quoteId: string,
    walletAddress: string,
    paymentMethod: string,
    paidOrderIds?: readonly string[],
  ): Promise<TransakOrderAnswer>;
  getOrder(
    orderId: string,
    walletAddress: string,
    paymentDetails?: TransakPaymentDetails[],
  ): Promise<TransakOrderAnswer>;
  getActiveOrders(): Promise<{ orderId: string }[]>;
  getUserLimits(fiatCurrency: string, paymentMethod: string, kycType: string): Promise<TransakUserLimits>;
  /**
   * Builds the URL without waiting, so the `ott` has to be fetched with `requestOtt` beforehand.
   * `createWidgetUrl` needs none but is asynchronous.
   */
  generatePaymentWidgetUrl(
    ott: string,
    quote: TransakBuyQuote,
    walletAddress: string,
    extraParams?: Record<string, string>,
  ): string;
  createWidgetUrl(quote: TransakBuyQuote, walletAddress: string, extraParams?: Record<string, string>): Promise<string>;
  confirmPayment(orderId: string, paymentMethod: string): Promise<unknown>;
  getTranslation(ids: {
    fiatCurrencyId?: string;
    cryptoCurrencyId?: string;
    chainId?: string;
    paymentMethod?: string;
  }): Promise<TransakTranslation>;
  cancelOrder(orderId: string): Promise<void>;
  /**
   * Failures come back as a list in the resolved value, so a caller must look at the list and not
   * rely on a rejection.
   */
  cancelAllActiveOrders(): Promise<Error[]>;
};
export type TransakServiceActions = ActionsOf<'TransakService', TransakServiceMethods>;
/**
 * Besides its own actions, the service may call those of the AuthenticationController, which
 * supplies the bearer token.
 */
export type TransakServiceMessenger = Messenger<
  'TransakService',
  TransakServiceActions | AuthenticationControllerActions
>;
