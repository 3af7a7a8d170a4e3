/*
 * Signs a user in to the provider, fetches quotes and places, reads and cancels orders. Two APIs
 * are involved: the provider's gateway, reached through `#send` and mostly `#ask`, and the on-ramp
 * API, reached through `#askOnRamp`, which also translates the app's ids into the provider's. The
 * API key and the access token are shared state. `verifyUserOtp` or `setAccessToken` has to store
 * a token before the methods that begin with `#ensureAccessToken` can succeed. Requests end in
 * `#fetch` under a policy, and the JSON answers pass `check` before they are returned.
 */
import {
  correctedNow,
  createServicePolicy,
  type FetchFunction,
  fetchAndRead,
  HttpError,
  type ServicePolicy,
  type ServicePolicyOptions,
  wait,
} from '@nembra/controller-host';
import { isSameAddress } from '@nembra/primitives';
import { getOptionalBearerToken } from '@nembra/profile-sync-controller';
import * as v from 'valibot';
import { encodeStep } from './encodeStep';
import { checkResponse } from './errors';
import { lastStep } from './getInternalOrderCode';
import { withParameters } from './RampsService';
import { TRANSAK_ERROR_CODES, TransakApiError, throwTransakApiError } from './TransakApiError';
import { getTransakProviderPath, TransakEnvironment, TransakOrderIdTransformer } from './TransakOrderIdTransformer';
import {
  AccessTokenSchema,
  ActiveOrdersSchema,
  AnythingSchema,
  BuyQuoteSchema,
  DepositOrderSchema,
  KycRequirementSchema,
  KycUrlSchema,
  NewOrderSchema,
  OrderDetailsSchema,
  OttSchema,
  StateTokenSchema,
  TranslationSchema,
  UserDetailsSchema,
  UserLimitsSchema,
  WidgetUrlSchema,
  wrapped,
} from './transakSchemas';
import type {
  TransakAccessToken,
  TransakBuyQuote,
  TransakKycRequirement,
  TransakOrderAnswer,
  TransakPaymentDetails,
  TransakServiceMessenger,
  TransakServiceMethods,
  TransakTranslation,
  TransakUserDetails,
  TransakUserLimits,
  TransakUserPatch,
} from './transakTypes';

const serviceName = 'TransakService';
const DEPOSIT = 'DEPOSIT';
const ORDER_RETRY_DELAY_MS = 2000;
const DEFAULT_REFERRER = 'nembra.com';

/**
 * An environment may have no URLs here. The constructor accepts that, and `#urls` throws when they
 * are first needed.
 */
export type TransakUrls = Partial<Record<TransakEnvironment, { gateway: string; onRamp: string; widget: string }>> & {
  /** The URL that ends the widget. The app detects it and never opens it. */
  redirect: string;
};

export type TransakServiceOptions = {
  messenger: TransakServiceMessenger;
  environment?: TransakEnvironment;
  context: string;
  fetch: FetchFunction;
  urls: TransakUrls;
  apiKey?: string;
  policyOptions?: ServicePolicyOptions;
  orderRetryDelayMs?: number;
  rampsApiBaseUrlOverride?: string;
  referrerDomain?: string;
};

/**
 * Translations can contain null, so it is allowed here and removed by `withoutNull` before a URL
 * is built.
 */
type Fields = Record<string, string | null | undefined>;
/**
 * `#send` ignores `query` for a POST, so the fields of such a call belong in `body`.
 */
type Call = { method: 'GET' | 'POST' | 'PATCH' | 'DELETE'; path: string; query?: Fields; body?: object };

/** The provider whose checkout is drawn by the app itself. The user's access token is kept in memory only. */
export class TransakService implements TransakServiceMethods {
  readonly name = serviceName;
  readonly #options: TransakServiceOptions & { environment: TransakEnvironment };
  readonly #policy: ServicePolicy;
  readonly #policyWithoutRetries: ServicePolicy;
  #apiKey: string | null;
  #accessToken: TransakAccessToken | undefined;
  /** Changes when a token is set or removed, so that a late answer cannot sign the user in. */
  #tokenEra = 0;

  constructor(options: TransakServiceOptions) {
    const { messenger, policyOptions, apiKey = null, environment = TransakEnvironment.Staging } = options;
    // `environment` follows the spread, so that an explicit `undefined` in the options does not
    // replace the default.
    this.#options = { ...options, environment };
    this.#apiKey = apiKey;
    this.#policy = createServicePolicy(policyOptions);
    // Only the number of retries differs; the caller's other policy options still apply.
    this.#policyWithoutRetries = createServicePolicy({ ...policyOptions, maxRetries: 0 });
    messenger.registerMethodActionHandlers(this, [
      'cancelAllActiveOrders',
      'cancelOrder',
      'clearAccessToken',
      'confirmPayment',
      'createOrder',
      'createWidgetUrl',
      'generatePaymentWidgetUrl',
      'getActiveOrders',
      'getBuyQuote',
      'getIdProofUrl',
      'getKycRequirement',
      'getOrder',
      'getTranslation',
      'getUserDetails',
      'getUserLimits',
      'logout',
      'patchUser',
      'requestOtt',
      'sendUserOtp',
      'setAccessToken',
      'setApiKey',
      'submitSsnDetails',
      'verifyUserOtp',
    ]);
  }

  /**
   * The key is read for each new call, so a change takes effect at once. After null, calls to the
   * gateway fail until a key is set again.
   */
  setApiKey(apiKey: string | null): void {
    this.#apiKey = apiKey;
  }

  setAccessToken(token: TransakAccessToken): void {
    // The count rises even if the same token is set again, so a sign-in that is still running will
    // not replace it.
    this.#tokenEra++;
    this.#accessToken = token;
  }

  clearAccessToken(): void {
    this.#tokenEra++;
    this.#accessToken = undefined;
  }

  // Signing in

  sendUserOtp(email: string): Promise<{ stateToken: string }> {
    // Needs no earlier sign-in. The returned `stateToken` has to be passed to `verifyUserOtp`
    // together with the code.
    return this.#ask({ method: 'POST', path: '/api/v2/auth/login', body: { email } }, StateTokenSchema);
  }

  async verifyUserOtp(email: string, otp: string, stateToken: string): Promise<TransakAccessToken> {
    // Has to be read before the request. If it is 3 here and `clearAccessToken` makes it 4 while
    // the request runs, the caller still receives the token, but it is not stored.
    const era = this.#tokenEra;
    const call: Call = { method: 'POST', path: '/api/v2/auth/verify', body: { email, otp, stateToken } };
    // A code works only once, so a retry after a lost answer would be refused.
    const token = await this.#ask(call, AccessTokenSchema, this.#policyWithoutRetries);
    if (era === this.#tokenEra) this.setAccessToken(token);
    return token;
  }

  async logout(): Promise<unknown> {
    // Outside the `try`, so a missing or expired local token rejects with a 401 and does not count
    // as a successful logout.
    this.#ensureAccessToken();
    try {
      const answer = await this.#ask({ method: 'POST', path: '/api/v1/auth/logout', body: {} }, AnythingSchema);
      this.clearAccessToken();
      return answer;
    } catch (error) {
      // A 401 from the gateway means that the session has already ended, which is what the caller
      // wanted. `TransakApiError` extends `HttpError`, so its refusals are recognised here. After
      // other failures the token is kept, and the logout can be tried again.
      if (!(error instanceof HttpError) || error.httpStatus !== 401) throw error;
      this.clearAccessToken();
      return 'user was already logged out';
    }
  }

  async requestOtt(): Promise<string> {
    this.#ensureAccessToken();
    const call: Call = { method: 'POST', path: '/api/v2/auth/request-ott', body: {} };
    // `generatePaymentWidgetUrl` takes this value as its `ott`, which lets `createWidgetUrl` build
    // the address without the on-ramp API.
    return (await this.#ask(call, OttSchema)).ott;
  }

  // The user

  async getUserDetails(): Promise<TransakUserDetails> {
    // The check throws, but the method is async, so callers receive a rejected promise and not a
    // synchronous exception. The other methods that start this way rely on the same.
    this.#ensureAccessToken();
    return this.#ask({ method: 'GET', path: '/api/v2/user' }, UserDetailsSchema);
  }

  async getKycRequirement(quoteId: string): Promise<TransakKycRequirement> {
    this.#ensureAccessToken();
    return this.#ask({ method: 'GET', path: '/api/v2/kyc/requirement', query: { quoteId } }, KycRequirementSchema);
  }

  async patchUser(data: TransakUserPatch): Promise<unknown> {
    this.#ensureAccessToken();
    return this.#ask({ method: 'PATCH', path: '/api/v2/kyc/user', body: data }, AnythingSchema);
  }

  async submitSsnDetails(ssn: string, quoteId: string): Promise<unknown> {
    this.#ensureAccessToken();
    return this.#ask({ method: 'POST', path: '/api/v2/kyc/ssn', body: { ssn, quoteId } }, AnythingSchema);
  }

  async getIdProofUrl(quoteId: string): Promise<string> {
    this.#ensureAccessToken();
    const call: Call = { method: 'GET', path: '/api/v2/kyc/additional-requirements', query: { quoteId } };
    return (await this.#ask(call, KycUrlSchema)).kycUrl;
  }

  async getUserLimits(fiatCurrency: string, paymentMethod: string, kycType: string): Promise<TransakUserLimits> {
    this.#ensureAccessToken();
    // The gateway knows only its own ids, so the translation has to come first. Its payment method
    // is then sent under the name `paymentCategory`.
    const translation = await this.getTranslation({ fiatCurrencyId: fiatCurrency, paymentMethod });
    const query = {
      isBuyOrSell: 'BUY',
      kycType,
      fiatCurrency: translation.fiatCurrency,
      paymentCategory: translation.paymentMethod,
    };
    return this.#ask({ method: 'GET', path: '/api/v2/orders/user-limit', query }, UserLimitsSchema);
  }

  // Quotes and orders

  async getBuyQuote(
    fiatCurrencyId: string,
    cryptoCurrencyId: string,
    chainId: string,
    paymentMethod: string,
    fiatAmount: string,
  ): Promise<TransakBuyQuote> {
    const translation = await this.getTranslation({ fiatCurrencyId, cryptoCurrencyId, chainId, paymentMethod });
    // A value that the translation leaves null or undefined is dropped from the URL by `#send`. No
    // token is required here, so a price can be shown before the user signs in.
    const query = {
      fiatCurrency: translation.fiatCurrency,
      cryptoCurrency: translation.cryptoCurrency,
      network: translation.network,
      isBuyOrSell: 'BUY',
      fiatAmount,
      isFeeExcludedFromFiat: 'true',
      paymentMethod: translation.paymentMethod,
    };
    return this.#ask({ method: 'GET', path: '/api/v2/lookup/quotes', query }, BuyQuoteSchema);
  }

  async createOrder(
    quoteId: string,
    walletAddress: string,
    paymentMethod: string,
    paidOrderIds: readonly string[] = [],
  ): Promise<TransakOrderAnswer> {
    this.#ensureAccessToken();
    // Translated once, outside `place`, so a second attempt sends the same body without asking
    // again.
    const paymentInstrumentId = await this.#translatePaymentMethod(paymentMethod);
    const call: Call = {
      method: 'POST',
      path: '/api/v2/orders',
      body: { quoteId, walletAddress, paymentInstrumentId },
    };
    // A function because it may run twice: at once, and again after the active orders have been
    // cancelled.
    const place = async () => {
      const placed = await this.#ask(call, NewOrderSchema);
      const id = this.#toDepositId(placed.orderId);
      // Payment for an order with the wrong address would send the crypto to someone else, so the
      // order is cancelled and the call fails. An error from the cancellation is swallowed,
      // because the caller must learn of the address first.
      if (!isSameAddress(placed.walletAddress, walletAddress)) {
        await this.cancelOrder(id).catch(() => undefined);
        throw new Error('The provider has opened the order for another address');
      }
      // The payment details that came with the new order are passed on, which spares `getOrder` a
      // request to the gateway if there are any.
      return this.getOrder(id, walletAddress, placed.paymentDetails);
    };
    try {
      return await place();
    } catch (error) {
      // Both the status 409 and the code for an existing order are required. Any other refusal
      // goes to the caller without an order being cancelled.
      const isConflict = error instanceof TransakApiError && error.httpStatus === 409;
      if (!isConflict || error.errorCode !== TRANSAK_ERROR_CODES.ORDER_EXISTS) throw error;
      // The ids are compared exactly as they stand, so `paidOrderIds` must use the form that
      // `getActiveOrders` returns. A single match stops the whole step, and none of the orders is
      // cancelled.
      const active = await this.getActiveOrders();
      // The money for this order is on its way, so it must not be cancelled.
      if (active.some(({ orderId }) => paidOrderIds.includes(orderId))) throw error;
      // The returned errors are not examined: if an order is still open, the second attempt is
      // refused. That attempt lies outside the `try`, so its error goes to the caller and there is
      // no third one.
      await this.#cancelOrders(active);
      await wait(this.#options.orderRetryDelayMs ?? ORDER_RETRY_DELAY_MS);
      return place();
    }
  }

  async getOrder(
    orderId: string,
    walletAddress: string,
    paymentDetails: TransakPaymentDetails[] = [],
  ): Promise<TransakOrderAnswer> {
    // Accepts both forms of the id. In production, `abc` becomes
    // `/providers/transak-native/orders/abc`, and the code for the request is then its last step,
    // `abc`. The long form is what the returned order carries as its `id`.
    const id = TransakOrderIdTransformer.isDepositOrderId(orderId) ? orderId : this.#toDepositId(orderId);
    const code = encodeStep(TransakOrderIdTransformer.depositOrderIdToTransakOrderId(id));
    const answer = await this.#askOnRamp(`/orders/${code}`, { wallet: walletAddress || undefined }, DepositOrderSchema);
    // `id` and `orderType` follow the spread, so they replace whatever the API sent under these
    // names.
    const order = { ...answer, id, orderType: DEPOSIT };
    if (paymentDetails.length > 0) return { ...order, paymentDetails };
    // The order itself needs no sign-in, only its payment details do. The token is tested without
    // `#ensureAccessToken`, which would throw and lose an order that has already been loaded.
    if (!this.#accessToken) return order;
    try {
      const details = await this.#ask({ method: 'GET', path: `/api/v2/orders/${code}` }, OrderDetailsSchema);
      return { ...order, paymentDetails: details.paymentDetails };
    } catch {
      // The order is complete without its bank details, which are fetched again when they are shown.
      return order;
    }
  }

  async getActiveOrders(): Promise<{ orderId: string }[]> {
    this.#ensureAccessToken();
    return this.#ask({ method: 'GET', path: '/api/v2/active-orders' }, ActiveOrdersSchema);
  }

  async cancelOrder(orderId: string): Promise<void> {
    this.#ensureAccessToken();
    const code = encodeStep(TransakOrderIdTransformer.extractTransakOrderId(orderId));
    const query = { cancelReason: 'Creating new order' };
    // Uses `#send` and not `#ask`, because only the status matters: the body of a successful
    // answer is not read, so it may have any shape.
    await this.#send({ method: 'DELETE', path: `/api/v2/orders/${code}`, query }, async () => undefined);
  }

  async cancelAllActiveOrders(): Promise<Error[]> {
    return this.#cancelOrders(await this.getActiveOrders());
  }

  async #cancelOrders(orders: { orderId: string }[]): Promise<Error[]> {
    // The cancellations run together, and `allSettled` lets the others finish when one fails. The
    // result holds one error for each failure, so an empty list means that all were cancelled or
    // that there were none.
    const ended = await Promise.allSettled(orders.map(({ orderId }) => this.cancelOrder(this.#toDepositId(orderId))));
    return ended
      .filter((one) => one.status === 'rejected')
      .map(({ reason }) => (reason instanceof Error ? reason : new Error(String(reason))));
  }

  async confirmPayment(orderId: string, paymentMethod: string): Promise<unknown> {
    this.#ensureAccessToken();
    // The id may come in either form, but the gateway gets the provider's own one. The payment
    // method is translated as in `createOrder`.
    const body = {
      orderId: TransakOrderIdTransformer.extractTransakOrderId(orderId),
      paymentMethod: await this.#translatePaymentMethod(paymentMethod),
    };
    return this.#ask({ method: 'POST', path: '/api/v2/orders/payment-confirmation', body }, AnythingSchema);
  }

  /** Translates the app's ids into the provider's. */
  getTranslation({
    paymentMethod,
    ...ids
  }: {
    fiatCurrencyId?: string;
    cryptoCurrencyId?: string;
    chainId?: string;
    paymentMethod?: string;
  }): Promise<TransakTranslation> {
    // Only the payment method is normalised; the other ids are sent as given. Those that are
    // absent are left out of the URL, so a caller can translate a single id.
    const parameters = { ...ids, paymentMethod: normalizePaymentMethod(paymentMethod) };
    return this.#askOnRamp('/native/translate', parameters, TranslationSchema);
  }

  // The payment widget

  generatePaymentWidgetUrl(
    ott: string,
    { fiatCurrency, cryptoCurrency, fiatAmount, network, paymentMethod }: TransakBuyQuote,
    walletAddress: string,
    extraParams: Record<string, string> = {},
  ): string {
    // Builds the address locally, without a request. `extraParams` comes last, so it can replace
    // any of the values above it. A missing API key or environment throws synchronously here.
    return withParameters(this.#urls().widget, {
      apiKey: this.#ensureApiKey(),
      ott,
      fiatCurrency,
      cryptoCurrencyCode: cryptoCurrency,
      productsAvailed: 'BUY',
      fiatAmount: String(fiatAmount),
      network,
      hideExchangeScreen: 'true',
      walletAddress,
      disableWalletAddressForm: 'true',
      paymentMethod,
      redirectURL: this.#options.urls.redirect,
      hideMenu: 'true',
      ...extraParams,
    });
  }

  async createWidgetUrl(
    quote: TransakBuyQuote,
    walletAddress: string,
    extraParams: Record<string, string> = {},
  ): Promise<string> {
    // Checked before the two ways part: one sends the token in a header, the other needs it in
    // `requestOtt`.
    const { accessToken } = this.#ensureAccessToken();
    const { messenger, context, referrerDomain = DEFAULT_REFERRER, urls } = this.#options;
    const bearer = await getOptionalBearerToken(() => messenger.call('AuthenticationController:getBearerToken'));
    // The API creates the URL only for signed-in users of the product; otherwise the app builds it.
    if (!bearer) return this.generatePaymentWidgetUrl(await this.requestOtt(), quote, walletAddress, extraParams);
    const url = withParameters(this.#onRampAddress('/widget-url'), { context });
    const { fiatCurrency, cryptoCurrency, fiatAmount, network, paymentMethod } = quote;
    // These names are not quite those of `generatePaymentWidgetUrl`: the address field is locked
    // by `disableWalletAddressEdit` here and by `disableWalletAddressForm` there. No API key is
    // included. As there, `extraParams` has the last word.
    const widgetParams = {
      referrerDomain,
      fiatCurrency,
      cryptoCurrencyCode: cryptoCurrency,
      fiatAmount,
      network,
      paymentMethod,
      walletAddress,
      hideExchangeScreen: 'true',
      disableWalletAddressEdit: 'true',
      hideMenu: 'true',
      redirectURL: urls.redirect,
      ...extraParams,
    };
    // Not sent through `#send`, which would put the provider's token into `Authorization`. This
    // request needs two: the bearer token for the user of the product, and a separate header for
    // the user of the provider.
    const request = {
      method: 'POST',
      headers: {
        'Content-Type': 'application/json',
        Accept: 'application/json',
        Authorization: `Bearer ${bearer}`,
        'x-transak-access-token': accessToken,
      },
      body: JSON.stringify({ widgetParams }),
    };
    const answer = await this.#fetch(this.#policy, url, request, async (response) => {
      if (!response.ok) await throwTransakApiError(response, url);
      return response.json();
    });
    return check(WidgetUrlSchema, answer).widgetUrl;
  }

  // Requests

  async #ask<Schema extends v.GenericSchema>(
    call: Call,
    schema: Schema,
    policy?: ServicePolicy,
  ): Promise<v.InferOutput<Schema>> {
    // The gateway puts its result under `data`, so the schema is wrapped for the check and only
    // the inner part is returned. As the check follows the policy, a malformed answer is not
    // requested again.
    const answer = await this.#send(call, (response) => response.json(), policy);
    return check(wrapped(schema), answer).data;
  }

  #send<Result>(
    { method, path, query = {}, body }: Call,
    read: (response: Response) => Promise<Result>,
    policy = this.#policy,
  ): Promise<Result> {
    // Throws synchronously if there is no key. The callers, `#ask` and `cancelOrder`, are async,
    // so this still reaches the app as a rejection.
    const apiKey = this.#ensureApiKey();
    const address = `${this.#urls().gateway}${path}`;
    // A POST carries the API key in its body and the other methods carry it in the URL. In both
    // places it is added last, so a field of the same name cannot replace it.
    const url = method === 'POST' ? address : withParameters(address, { ...withoutNull(query), apiKey });
    // Built once, before the policy starts. Retries therefore repeat the same token and body, even
    // if `setAccessToken` is called between two attempts.
    const request = {
      method,
      headers: {
        'Content-Type': 'application/json',
        Accept: 'application/json',
        ...(this.#accessToken && { Authorization: this.#accessToken.accessToken }),
      },
      ...(body && { body: JSON.stringify(method === 'POST' ? { ...body, apiKey } : body) }),
    };
    return this.#fetch(policy, url, request, async (response) => {
      // Has to precede `read`, because the body of a response can be consumed only once and the
      // refusal is parsed from it. `throwTransakApiError` does not return, so `read` sees
      // successful responses only.
      if (!response.ok) await throwTransakApiError(response, url);
      return read(response);
    });
  }

  async #askOnRamp<Schema extends v.GenericSchema>(
    path: string,
    parameters: Fields,
    schema: Schema,
  ): Promise<v.InferOutput<Schema>> {
    const { context } = this.#options;
    // Neither the provider's token nor the bearer token is sent to these endpoints. `action` is
    // fixed, and an absent or null parameter is left out.
    const url = withParameters(this.#onRampAddress(path), { action: 'deposit', context, ...withoutNull(parameters) });
    const answer = await this.#fetch(this.#policy, url, { headers: { Accept: 'application/json' } }, async (response) =>
      (await checkResponse(response, url)).json(),
    );
    return check(schema, answer);
  }

  #fetch<Result>(
    policy: ServicePolicy,
    url: string,
    request: RequestInit,
    read: (response: Response) => Promise<Result>,
  ): Promise<Result> {
    const options = { ...request, fetchFunction: this.#options.fetch };
    // The request is made inside the callback, so each attempt of the policy sends it anew, and a
    // failure in `read` counts as a failed attempt.
    return policy.execute(() => fetchAndRead(url, options, read));
  }

  #onRampAddress(path: string): string {
    const { rampsApiBaseUrlOverride, environment } = this.#options;
    // The override replaces only the base, while the version and the provider's path stay. In
    // production, `/orders/abc` becomes the base followed by
    // `/v2/providers/transak-native/orders/abc`. With an override, these calls work even if the
    // environment has no URLs.
    return `${rampsApiBaseUrlOverride ?? this.#urls().onRamp}/v2${getTransakProviderPath(environment)}${path}`;
  }

  #urls() {
    const { urls, environment } = this.#options;
    const found = urls[environment];
    if (!found) throw new Error(`Invalid Transak environment: ${environment}`);
    return found;
  }

  #toDepositId(orderId: string): string {
    return TransakOrderIdTransformer.transakOrderIdToDepositOrderId(orderId, this.#options.environment);
  }

  async #translatePaymentMethod(paymentMethod: string): Promise<string | undefined> {
    const translation = await this.getTranslation({ paymentMethod });
    // If the API knows no translation, the normalised id is used as it is. `??` covers both null
    // and undefined.
    return translation.paymentMethod ?? normalizePaymentMethod(paymentMethod);
  }

  #ensureApiKey(): string {
    if (!this.#apiKey) throw new Error('The provider has no API key');
    return this.#apiKey;
  }

  #ensureAccessToken(): TransakAccessToken {
    const token = this.#accessToken;
    // Uses the same status as a refusal by the gateway, so callers can handle "not signed in" in
    // one place, whether or not a request was made.
    if (!token?.accessToken) throw new HttpError(401, 'Authentication required. Please log in to continue.');
    // `ttl` is in seconds and the age in milliseconds. With a `ttl` of 3600, a token is valid up
    // to an age of 3,600,000 ms inclusive and expired at 3,600,001. An unreadable date gives NaN,
    // for which every comparison is false; hence the negated `<=` below, as a plain `>` would let
    // it pass.
    const ageMs = correctedNow() - new Date(token.created).getTime();
    // An unreadable time counts as expired.
    if (!(ageMs <= token.ttl * 1000)) {
      this.clearAccessToken();
      throw new HttpError(401, 'Authentication token has expired. Please log in again.');
    }
    return token;
  }
}

/** Treats "/payments/debit-credit-card" and "debit-credit-card" as equal. */
function normalizePaymentMethod(paymentMethod?: string): string | undefined {
  // Takes the last step in lower case, so "/payments/Debit-Credit-Card" gives "debit-credit-card".
  // If nothing remains, the result is `undefined`, which keeps the parameter out of the URL.
  return lastStep(paymentMethod).toLowerCase() || undefined;
}

function withoutNull(fields: Fields): Record<string, string | undefined> {
  // `withParameters` skips only `undefined`; a null would be written into the URL as the text
  // "null".
  return Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, value ?? undefined]));
}

// The schema's issues would quote the answer, which contains tokens and names.
function check<Schema extends v.GenericSchema>(schema: Schema, answer: unknown): v.InferOutput<Schema> {
  const read = v.safeParse(schema, answer);
  if (!read.success) throw new Error('Malformed response received from the native provider');
  return read.output;
}
