/*
 * Asks the on-ramp API for the catalogue, quotes and orders, and passes on an answer only once its
 * shape has been checked. A method builds a URL, usually with `#address`, and hands it to `#ask`,
 * which validates the JSON against a schema; the geolocation and the callback lookup call `#fetch`
 * directly and check the answer themselves. `#fetch` runs each request under one policy, which the
 * endpoints share and which the three listener fields expose. Quotes and buy widgets first pass
 * through `#headersFor`, since their requests may carry the user's token.
 */
import {
  createServicePolicy,
  type FetchFunction,
  fetchAndRead,
  type ServicePolicy,
  type ServicePolicyOptions,
} from '@nembra/controller-host';
import { getOptionalBearerToken } from '@nembra/profile-sync-controller';
import * as v from 'valibot';
import type {
  RampsBuyWidget,
  RampsCountry,
  RampsPaymentMethod,
  RampsProvider,
  RampsQuotesResponse,
  RampsTokensResponse,
} from './catalogue';
import { encodeStep } from './encodeStep';
import {
  getBaseUrl,
  getDefaultRedirectCallbackUrl,
  RampsApiService,
  RampsEnvironment,
  type RampsUrls,
} from './environments';
import { checkResponse } from './errors';
import { normalizeRegionCode } from './findRegionFromCode';
import { lastStep } from './getInternalOrderCode';
import type { RampsOrderAnswer } from './orders';
import {
  BuyWidgetSchema,
  CallbackSchema,
  CountriesSchema,
  OrderSchema,
  PaymentMethodsSchema,
  ProvidersSchema,
  QuotesSchema,
  TokensSchema,
} from './schemas';
import type { RampsAction, RampsFilters, RampsServiceMessenger, RampsServiceMethods } from './types';

const serviceName = 'RampsService';
// Version 2 of the paths: the aggregator uses the same ones with other formats.
const VERSION = 'v2';

/**
 * A list becomes a repeated parameter, and `undefined` means that the parameter is not set at all.
 */
type QueryParameters = Record<string, string | readonly string[] | undefined>;

export type RampsServiceOptions = {
  messenger: RampsServiceMessenger;
  environment?: RampsEnvironment;
  /** The name of this client for the API. */
  context: string;
  fetch: FetchFunction;
  urls: RampsUrls;
  policyOptions?: ServicePolicyOptions;
  /** Replaces both base URLs of the API. */
  baseUrlOverride?: string;
};

/** The client of the product's on-ramp API: the catalogue of each region, quotes and orders. */
export class RampsService implements RampsServiceMethods {
  readonly name = serviceName;
  readonly #options: Required<Pick<RampsServiceOptions, 'environment'>> & RampsServiceOptions;
  readonly #policy: ServicePolicy;

  constructor(options: RampsServiceOptions) {
    // The default comes after the spread, so an explicit `environment: undefined` in the options
    // cannot overwrite it.
    this.#options = { ...options, environment: options.environment ?? RampsEnvironment.Staging };
    this.#policy = createServicePolicy(options.policyOptions);
    options.messenger.registerMethodActionHandlers(this, [
      'getBuyWidgetUrl',
      'getCountries',
      'getDefaultRedirectCallbackUrl',
      'getGeolocation',
      'getOrder',
      'getOrderFromCallback',
      'getPaymentMethods',
      'getProviders',
      'getQuotes',
      'getTokens',
    ]);
  }

  async getGeolocation(): Promise<string> {
    const url = this.#address(RampsApiService.Orders, 'geolocation');
    // The answer is plain text, so no schema applies. Without the trim, a final line break would
    // fail the pattern below: "us-ca\n" must become "us-ca" first. Upper or lower case is returned
    // as received.
    const code = (await this.#fetch(url, (response) => response.text())).trim();
    // A country code, optionally with a state. Anything else may be a page from a proxy.
    if (!/^[a-z]{2}(-[a-z\d]{1,3})?$/i.test(code)) throw malformed('geolocation');
    return code;
  }

  async getCountries(): Promise<RampsCountry[]> {
    const url = this.#address(RampsApiService.Regions, `${VERSION}/regions/countries`);
    const countries = await this.#ask(url, CountriesSchema, 'countries');
    // A country stays if it, or at least one of its states, supports buying or selling. With `buy:
    // false, sell: false` for the country and `buy: true` for one state, it is kept. A missing
    // list of states leaves only the country's own flags to decide.
    return countries.filter(({ supported, states }) =>
      [supported, ...(states ?? []).map((state) => state.supported)].some((support) => support?.buy || support?.sell),
    );
  }

  getTokens(
    region: string,
    action: RampsAction = 'buy',
    { provider }: { provider?: string | string[] } = {},
  ): Promise<RampsTokensResponse> {
    const url = this.#address(RampsApiService.Regions, `${regionPath(region)}/topTokens`, { provider }, action);
    return this.#ask(url, TokensSchema, 'tokens');
  }

  getProviders(
    region: string,
    { provider, crypto, payments }: RampsFilters = {},
  ): Promise<{ providers: RampsProvider[] }> {
    // Picks the three filters by name, so that other properties of the caller's object do not end
    // up in the URL.
    const filters = { provider, crypto, payments };
    const url = this.#address(RampsApiService.Regions, `${regionPath(region)}/providers`, filters);
    return this.#ask(url, ProvidersSchema, 'providers');
  }

  getPaymentMethods({
    region,
    assetId,
    provider,
  }: {
    region: string;
    assetId: string;
    provider: string;
  }): Promise<{ payments: RampsPaymentMethod[] }> {
    // The region is sent twice, in the path and in the query. Both pass through
    // `normalizeRegionCode`, so they cannot differ in form.
    const parameters = { region: normalizeRegionCode(region), crypto: assetId, provider };
    const url = this.#address(RampsApiService.Regions, `${regionPath(region)}/payments`, parameters);
    return this.#ask(url, PaymentMethodsSchema, 'paymentMethods');
  }

  async getQuotes({
    region,
    fiat,
    assetId,
    amount,
    walletAddress,
    paymentMethods,
    providers,
    redirectUrl,
    action = 'buy',
  }: QuotesRequest): Promise<RampsQuotesResponse> {
    const parameters = {
      region: normalizeRegionCode(region),
      fiat: normalizeRegionCode(fiat),
      crypto: assetId,
      amount: String(amount),
      walletAddress,
      payments: paymentMethods,
      providers,
      redirectUrl,
    };
    const url = this.#address(RampsApiService.Orders, `${VERSION}/quotes`, parameters, action);
    // The URL has to be complete before the headers are made, because its origin decides whether
    // the token is added.
    return this.#ask(url, QuotesSchema, 'quotes', await this.#headersFor(url));
  }

  async getBuyWidgetUrl(buyUrl: string): Promise<RampsBuyWidget> {
    // The URL comes from the caller and keeps its own parameters, except that an existing
    // `context` is replaced by this client's. A string that is not an absolute URL makes the
    // promise reject.
    const url = withParameters(buyUrl, { context: this.#options.context });
    return this.#ask(url, BuyWidgetSchema, 'buy widget URL', await this.#headersFor(url));
  }

  getOrder(provider: string, orderCode: string, wallet?: string): Promise<RampsOrderAnswer> {
    const path = `${providerPath(provider)}/orders/${encodeStep(orderCode)}`;
    // An empty wallet becomes `undefined`, since `withParameters` skips only that value and would
    // otherwise send an empty `wallet` parameter.
    const url = this.#address(RampsApiService.Orders, path, { wallet: wallet || undefined });
    return this.#ask(url, OrderSchema, 'order');
  }

  async getOrderFromCallback(provider: string, callbackUrl: string, wallet?: string): Promise<RampsOrderAnswer> {
    const url = this.#address(RampsApiService.Orders, `${providerPath(provider)}/callback`, { url: callbackUrl });
    // Takes two requests: the API first resolves the callback URL to an order id, then `getOrder`
    // loads that order by the last step of the id. The schema is applied here and not in `#ask`,
    // so that an unexpected shape and an id without a usable last step end in the same error.
    const answer = v.safeParse(CallbackSchema, await this.#fetch(url, (response) => response.json()));
    const code = answer.success ? lastStep(answer.output.id) : '';
    if (!code) throw new Error('Could not extract order ID from callback URL via provider');
    return this.getOrder(provider, code, wallet);
  }

  getDefaultRedirectCallbackUrl(): string {
    return getDefaultRedirectCallbackUrl(this.#options.urls, this.#options.environment);
  }

  /**
   * These fields are initialised before the constructor body has set `#policy`. The arrow
   * functions read it only when called; a direct reference to its methods would throw during
   * construction.
   */
  onRetry: ServicePolicy['onRetry'] = (listener) => this.#policy.onRetry(listener);
  onBreak: ServicePolicy['onBreak'] = (listener) => this.#policy.onBreak(listener);
  onDegraded: ServicePolicy['onDegraded'] = (listener) => this.#policy.onDegraded(listener);

  #baseUrl(service: RampsApiService): string {
    const { urls, environment, baseUrlOverride } = this.#options;
    return baseUrlOverride ?? getBaseUrl(urls, environment, service);
  }

  #address(service: RampsApiService, path: string, parameters: QueryParameters = {}, action?: RampsAction): string {
    const { context } = this.#options;
    // `parameters` is spread last, so an entry named `action` or `context` would win over the
    // defaults. Without an action, the parameter is left out.
    return withParameters(`${this.#baseUrl(service)}/${path}`, { action, context, ...parameters });
  }

  /** A quote may name any host. Send the user's token only to the API itself. */
  async #headersFor(url: string): Promise<Record<string, string>> {
    const { origin } = new URL(url);
    // Compares whole origins, that is scheme, host and port. A test for a common prefix would also
    // accept a longer host name that merely begins with the same text.
    const isOwn = Object.values(RampsApiService).some((service) => new URL(this.#baseUrl(service)).origin === origin);
    const { messenger } = this.#options;
    // For a foreign origin the `&&` stops here, so the token is not even requested. A falsy
    // `token` then adds no `Authorization` header to the spread below.
    const token =
      isOwn && (await getOptionalBearerToken(() => messenger.call('AuthenticationController:getBearerToken')));
    return { Accept: 'application/json', ...(token && { Authorization: `Bearer ${token}` }) };
  }

  async #ask<Schema extends v.GenericSchema>(
    url: string,
    schema: Schema,
    name: string,
    headers?: Record<string, string>,
  ): Promise<v.InferOutput<Schema>> {
    // The JSON is read inside the policy, but the schema is applied after it. An answer of the
    // wrong shape is therefore not repeated by the policy, while errors from the request itself
    // reach the caller unchanged.
    const answer = v.safeParse(schema, await this.#fetch(url, (response) => response.json(), headers));
    if (!answer.success) throw malformed(name);
    return answer.output;
  }

  #fetch<Result>(
    url: string,
    read: (response: Response) => Promise<Result>,
    headers?: Record<string, string>,
  ): Promise<Result> {
    const options = { fetchFunction: this.#options.fetch, headers };
    // The status check and the reading both happen inside the callback, so the policy sees their
    // failures too, and each attempt starts a new request.
    return this.#policy.execute(() =>
      fetchAndRead(url, options, async (response) => read(await checkResponse(response, url))),
    );
  }
}

type QuotesRequest = Parameters<RampsServiceMethods['getQuotes']>[0];

/**
 * The region is normalised before it is encoded as a single step of the path, so callers can pass
 * it as they hold it.
 */
const regionPath = (region: string) => `${VERSION}/regions/${encodeStep(normalizeRegionCode(region))}`;

/** Provider codes may come from links, so they can contain anything. */
const providerPath = (provider: string) => `${VERSION}/providers/${encodeStep(lastStep(provider))}`;

/**
 * Sets parameters on an absolute URL and leaves its others in place. An existing name is replaced,
 * not added to: `a=1` with `{ a: ['2', '3'] }` gives `a=2&a=3`. With `undefined` the old value
 * stays, whereas an empty list removes it.
 */
export function withParameters(address: string, parameters: QueryParameters): string {
  const url = new URL(address);
  for (const [name, value] of Object.entries(parameters)) {
    if (value === undefined) continue;
    url.searchParams.delete(name);
    for (const one of [value].flat()) url.searchParams.append(name, one as string);
  }
  return url.toString();
}

function malformed(name: string): Error {
  return new Error(`Malformed response received from ${name} API`);
}
