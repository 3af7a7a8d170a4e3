import { correctedNow } from '@nembra/controller-host';
import { detail, toErrorMessage } from '@nembra/primitives';
import * as v from 'valibot';
import { BuyAction, type WidgetInformation } from './BuyAction';
import { CountryCache, getLight } from './CountryCache';
import {
  ProviderAction,
  type ProviderBuyFeatureBrowserEnum,
  ProviderBuyFeatureOrderCustomIdEnum,
  ProviderBuyFeatureRedirectionEnum,
} from './enums';
import type { HttpClient } from './http';
import type { Logger } from './Logger';
import type { ProviderList } from './ProviderList';
import { CountrySchema, parseAnswer, QuotesSchema } from './schemas';
import type {
  Amount,
  Country,
  CustomAction,
  FiatCurrency,
  Limits,
  PaymentMethod,
  Provider,
  Quote,
  QuoteError,
  Quotes,
  SdkParameters,
} from './types';
import {
  checkParameters,
  downloadAsMap,
  generateRandomString,
  getGeoLocation,
  setProviderAbsoluteUrls,
  trimUrl,
} from './utilities';

const DIGITS = '0123456789';
const LETTERS_AND_DIGITS = `ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz${DIGITS}`;
const QUICK_AMOUNTS = [50, 100, 200, 400];

type QuoteArguments = [
  regionId: string,
  paymentMethodIds: readonly string[],
  cryptoId: string,
  fiatId: string,
  amount: Amount | undefined,
  walletAddress: string | undefined,
  action: ProviderAction,
  abortController?: AbortController,
];
type ScreenArguments = [
  regionId: string,
  paymentMethodIds: readonly string[] | null,
  cryptoId: string,
  fiatId: string,
  amount: Amount,
  walletAddress?: string,
  abortController?: AbortController,
];
type WidgetPath = 'buy-widget' | 'sell-widget';
type CheckoutArguments = [
  provider: Provider,
  regionId: string,
  paymentMethodId: string,
  cryptoId: string,
  fiatId: string,
  amount: Amount | undefined,
  walletAddress: string,
];
type WidgetArguments = [
  provider: Provider,
  regionId: string,
  paymentMethod: Pick<PaymentMethod, 'id'>,
  cryptoId: string,
  fiatId: string,
  amount: Amount | undefined,
  walletAddress: string,
  redirectUrl: string,
  browser?: ProviderBuyFeatureBrowserEnum,
];
type Services = { sdkParameters: SdkParameters; client: HttpClient; logger: Logger; providerList: ProviderList };

/** Reads the regions, currencies, payment methods, limits and quotes, and opens the providers' checkout pages. */
export class RegionsService {
  readonly sdkParameters: SdkParameters;
  readonly client: HttpClient;
  readonly logger: Logger;
  readonly providerList: ProviderList;
  readonly countryCache = new Map<string, CountryCache>();
  /** Used where the service names no limits. The quotes then decide. */
  readonly disabledLimit: Limits = {
    minAmount: 0,
    maxAmount: Infinity,
    feeDynamicRate: 0,
    feeFixedRate: 0,
    quickAmounts: null,
  };
  cachedCountries = new Map<string, Country>();

  constructor({ sdkParameters, client, logger, providerList }: Services) {
    this.sdkParameters = sdkParameters;
    this.client = client;
    this.logger = logger;
    this.providerList = providerList;
  }

  get #ordersUrl(): string {
    return trimUrl(this.sdkParameters.environment.orders);
  }

  get #regionsUrl(): string {
    return trimUrl(this.sdkParameters.environment.regions);
  }

  async getCountries(): Promise<Map<string, Country>> {
    if (this.cachedCountries.size === 0) await this.downloadCachedCountries();
    return this.cachedCountries;
  }

  /** Reads the countries and marks the user's own. */
  async downloadCachedCountries(): Promise<void> {
    this.logger.log('Querying URL /regions/countries');
    const countries: Map<string, Country> = await downloadAsMap(
      this.client,
      `${this.#regionsUrl}/regions/countries`,
      CountrySchema,
    );
    const code = await getGeoLocation(this.client, `${this.sdkParameters.environment.orders}/geolocation`);
    const isHere = ({ id }: { id: string }) => id.toLowerCase() === `/regions/${code.toLowerCase()}`;
    if (code) {
      for (const [id, country] of countries) {
        const states = country.states?.map((state) => ({ ...state, detected: isHere(state) }));
        const detected = states?.length ? states.some((state) => state.detected) : isHere(country);
        countries.set(id, { ...country, ...(states && { states }), detected });
      }
    }
    this.cachedCountries = countries;
  }

  async getSellCountries(): Promise<Country[]> {
    return [...(await this.getCountries()).values()]
      .filter(({ support, states }) => support?.sell || states)
      .map((country) => ({ ...country, states: country.states?.filter(({ support }) => support?.sell) }));
  }

  async getCountryCache(
    action: ProviderAction,
    regionId: string,
    paymentMethodIds: readonly string[],
    fiatId?: string,
    cryptoId?: string,
    abortController?: AbortController,
  ): Promise<CountryCache> {
    const key = this.getCacheId(action, regionId, paymentMethodIds, fiatId, cryptoId);
    const known = this.countryCache.get(key);
    if (known && known.expirationDate.getTime() > Date.now()) return known;
    try {
      const entry = await CountryCache.Create(
        this.logger,
        this.client,
        this.#regionsUrl,
        action,
        regionId,
        paymentMethodIds,
        fiatId,
        cryptoId,
        abortController,
      );
      this.countryCache.set(key, entry);
      return entry;
    } catch (error) {
      if (known) return known;
      throw error;
    }
  }

  getCacheId(
    action: ProviderAction,
    regionId: string,
    paymentMethodIds: readonly string[],
    fiatId?: string,
    cryptoId?: string,
  ): string {
    return JSON.stringify([action, regionId, paymentMethodIds, fiatId, cryptoId]);
  }

  getLight(
    action: ProviderAction,
    regionUrl: string,
    paymentMethodIds: readonly string[],
    fiatId?: string,
    cryptoId?: string,
    multiplePayments = false,
    abortController?: AbortController,
  ): Promise<unknown> {
    return getLight(
      this.client,
      action,
      regionUrl,
      paymentMethodIds,
      fiatId,
      cryptoId,
      multiplePayments,
      abortController,
    );
  }

  async getParameters(regionId: string): Promise<CountryCache['parameters']> {
    return (await this.getCountryCache(ProviderAction.buy, regionId, [])).parameters;
  }

  getDefaultFiatCurrencySync(
    countries: ReadonlyMap<string, Country>,
    fiatCurrencies: readonly FiatCurrency[],
    regionId: string,
  ): FiatCurrency | null {
    const country = [...countries.values()].find(
      ({ id, states }) => id === regionId || states?.some((state) => state.id === regionId),
    );
    for (const currencyId of country?.currencies ?? []) {
      const own = fiatCurrencies.find(({ id }) => id === currencyId);
      if (own) return own;
    }
    const common = fiatCurrencies.find(({ id }) => id === '/currencies/fiat/usd' || id === '/currencies/fiat/eur');
    return common ?? fiatCurrencies[0] ?? null;
  }

  getDefaultSellFiatCurrencySync(...given: Parameters<RegionsService['getDefaultFiatCurrencySync']>) {
    return this.getDefaultFiatCurrencySync(...given);
  }

  async getDefaultSellFiatCurrency(regionId: string): Promise<FiatCurrency | null> {
    checkParameters({ regionId });
    const { cachedFiatCurrencies } = await this.getCountryCache(ProviderAction.sell, regionId, []);
    return this.getDefaultSellFiatCurrencySync(this.cachedCountries, [...cachedFiatCurrencies.values()], regionId);
  }

  async getLimits(
    regionId: string,
    paymentMethods: readonly string[],
    crypto: string,
    fiat: string,
    abortController?: AbortController,
  ): Promise<Limits> {
    checkParameters({ regionId, paymentMethods, crypto, fiat });
    const { limits = this.disabledLimit } = await this.getCountryCache(
      ProviderAction.buy,
      regionId,
      paymentMethods,
      fiat,
      crypto,
      abortController,
    );
    const { minAmount, maxAmount, feeDynamicRate, feeFixedRate } = limits;
    const quickAmounts = this.getQuickAmounts(fiat, minAmount, maxAmount);
    return { minAmount, maxAmount, feeDynamicRate, feeFixedRate, quickAmounts };
  }

  async getSellLimits(
    regionId: string,
    paymentMethods: readonly string[],
    crypto: string,
    fiat: string,
  ): Promise<Limits> {
    checkParameters({ regionId, paymentMethods, crypto, fiat });
    const { limits } = await this.getCountryCache(ProviderAction.sell, regionId, paymentMethods, fiat, crypto);
    if (!limits) return this.disabledLimit;
    const { minAmount, maxAmount } = limits;
    return { minAmount, maxAmount, feeDynamicRate: 0, feeFixedRate: 0, quickAmounts: null };
  }

  getQuickAmounts(_fiatId: string, minAmount: number, maxAmount: number): number[] {
    return QUICK_AMOUNTS.filter((amount) => amount >= minAmount && amount <= maxAmount);
  }

  /** The providers for a selection, before an amount is known. */
  getProvidersWithoutAmountSync(
    providers: readonly Provider[],
    paymentMethodIds: readonly string[],
    cryptoId: string,
    fiatId: string,
  ): Provider[] {
    const isMeant = (paymentMethodId: string) => paymentMethodIds.includes(paymentMethodId);
    const isAny = paymentMethodIds.length === 0;
    return providers.filter(
      ({ supportedPaymentMethods = [], supportedCryptoCurrencies = [], supportedFiatCurrencies = [] }) =>
        (isAny || supportedPaymentMethods.some(({ id }) => isMeant(id))) &&
        supportedPaymentMethods.some(({ supportedCurrency }) => supportedCurrency?.includes(fiatId) ?? true) &&
        supportedCryptoCurrencies.some(
          ({ id, excludedFiat, excludedFiatAndPaymentMethods }) =>
            id === cryptoId &&
            !excludedFiat?.includes(fiatId) &&
            !excludedFiatAndPaymentMethods?.some(
              (pair) => pair.excludedFiat === fiatId && isMeant(pair.excludedPaymentMethod),
            ),
        ) &&
        supportedFiatCurrencies.some(
          ({ id, excludedPaymentMethods }) => id === fiatId && !excludedPaymentMethods?.some(isMeant),
        ),
    );
  }

  getQuotes(...[regionId, methods, cryptoId, fiatId, amount, address, abort]: ScreenArguments): Promise<Quotes> {
    return this.#getQuotes(regionId, methods ?? [], cryptoId, fiatId, amount, address, ProviderAction.buy, abort);
  }

  getSellQuotes(...[regionId, methods, cryptoId, fiatId, amount, address, abort]: ScreenArguments): Promise<Quotes> {
    return this.#getQuotes(regionId, methods ?? [], cryptoId, fiatId, amount, address, ProviderAction.sell, abort);
  }

  async #getQuotes(...given: QuoteArguments): Promise<Quotes> {
    return this.#withAbsoluteUrls(await this.getQuotesWithoutCache(...given));
  }

  async makeQuoteCall(...given: QuoteArguments): Promise<Quotes> {
    return this.#withAbsoluteUrls(await this.#answerQuotes(given, () => this.getAllQuotesFromApi(...given)));
  }

  async getQuotesWithoutCache(...given: QuoteArguments): Promise<Quotes> {
    const answer = await this.#answerQuotes(given, () => this.getAllQuotesFromApiWithoutCache(...given));
    if (given[6] !== ProviderAction.buy) return answer;
    const providerOf = ({ buy }: CustomAction) =>
      answer.quotes.find((quote) => !quote.error && quote.provider?.id === buy.providerId)?.provider;
    const customActions = answer.customActions.map((action) => ({
      ...action,
      buy: { ...action.buy, provider: providerOf(action) },
    }));
    return { ...answer, customActions };
  }

  async #answerQuotes(
    [regionId, paymentMethods, crypto, fiat, , , , abortController]: QuoteArguments,
    ask: () => Promise<ApiQuotes>,
  ): Promise<Quotes> {
    checkParameters({ regionId, paymentMethods, crypto, fiat });
    let answer: ApiQuotes = { success: [], error: [], sorted: [], customActions: [] };
    try {
      answer = await ask();
    } catch (error) {
      if (abortController?.signal.aborted) throw error;
    }
    const rate = await this.getExchangeRateFromAPI(fiat, crypto).catch((error) => {
      this.logger.log(`Failed to get marketPrice from api: ${toErrorMessage(error)}`);
      return undefined;
    });
    const priced = answer.success.map((quote) =>
      rate ? { ...quote, amountOutInFiat: rate * Number(quote.amountOut) } : quote,
    );
    return { quotes: [...priced, ...answer.error], sorted: answer.sorted, customActions: answer.customActions };
  }

  #withAbsoluteUrls({ quotes, sorted, customActions }: Quotes): Quotes {
    const toAbsolute = <Entry extends Provider | undefined>(provider: Entry) =>
      setProviderAbsoluteUrls(this.#regionsUrl, provider);
    return {
      quotes: quotes.map((quote) =>
        quote.error
          ? { ...quote, provider: toAbsolute(quote.provider) }
          : { ...quote, provider: toAbsolute(quote.provider) },
      ),
      sorted,
      customActions: customActions.map((action) => ({
        ...action,
        buy: { ...action.buy, provider: toAbsolute(action.buy.provider) },
      })),
    };
  }

  async getAllQuotesFromApi(...given: QuoteArguments): Promise<ApiQuotes> {
    checkParameters({ amount: given[4] });
    const answer = await this.getAllQuotesFromApiWithoutCache(...given);
    const success = answer.success.map((quote) => ({
      ...quote,
      provider: setProviderAbsoluteUrls(this.#regionsUrl, quote.provider),
    }));
    return { ...answer, success };
  }

  async getAllQuotesFromApiWithoutCache(
    ...[regionId, paymentMethods, crypto, fiat, amount, walletAddress, action, abortController]: QuoteArguments
  ): Promise<ApiQuotes> {
    checkParameters({ regionId, paymentMethods, crypto, fiat });
    const query = new URLSearchParams({ regionId, cryptoCurrencyId: crypto, fiatCurrencyId: fiat });
    if (amount) query.append('amount', String(amount));
    paymentMethods.forEach((paymentMethodId, index) => {
      query.append(`paymentMethodId[${index}]`, paymentMethodId);
    });
    if (walletAddress) query.append('walletAddress', walletAddress);
    const path = action === ProviderAction.buy ? 'providers/all/quote' : 'providers/all/sell-quote';
    const { data } = await this.client.request({
      url: `${this.#ordersUrl}/${path}?${query}`,
      signal: abortController?.signal,
    });
    const { success, error, sorted, customActions } = parseAnswer(QuotesSchema, data);
    return {
      success: await Promise.all(
        success.map((entry) =>
          this.providerList
            .get(entry.provider)
            .formatQuote(
              entry,
              entry.providerInfo,
              regionId,
              entry.quote.paymentMethod,
              crypto,
              fiat,
              amount === undefined ? undefined : String(amount),
              action,
              walletAddress,
            ),
        ),
      ),
      error: error.map(({ providerInfo, err }) => ({
        error: true,
        message: 'An unexpected error occured',
        technicalDetails: toErrorMessage(err),
        provider: providerInfo,
      })),
      sorted,
      customActions,
    };
  }

  /** The price of one unit of the cryptocurrency. */
  async getExchangeRateFromAPI(fiatId: string, cryptoId: string): Promise<number> {
    const query = new URLSearchParams({ value: '1', fiat: fiatId });
    const { data } = await this.client.request({ url: `${this.#regionsUrl}${cryptoId}/amount?${query}` });
    return parseAnswer(v.object({ value: v.pipe(v.number(), v.finite(), v.minValue(0)) }), data).value;
  }

  async getRankingDataFromApi(): Promise<unknown> {
    try {
      return (await this.client.request({ url: `${this.#ordersUrl}/providers/all/rankings` })).data;
    } catch {
      return null;
    }
  }

  getCustomActions(...given: CustomActionArguments): Promise<PaymentMethod[]> {
    return this.#getCustomActions(ProviderAction.buy, given);
  }

  getSellCustomActions(...given: CustomActionArguments): Promise<PaymentMethod[]> {
    return this.#getCustomActions(ProviderAction.sell, given);
  }

  async #getCustomActions(
    action: ProviderAction,
    [regionId, paymentMethods, crypto, fiat, amount, abortController]: CustomActionArguments,
  ): Promise<PaymentMethod[]> {
    checkParameters({ regionId, paymentMethods, crypto, fiat });
    const isSell = action === ProviderAction.sell;
    const selection = [regionId, paymentMethods, crypto, fiat] as const;
    const limits = isSell ? await this.getSellLimits(...selection) : await this.getLimits(...selection);
    if (Number(amount) < limits.minAmount || Number(amount) > limits.maxAmount) return [];
    const { cachedPayments } = await this.getCountryCache(
      action,
      regionId,
      paymentMethods,
      fiat,
      crypto,
      abortController,
    );
    return [...cachedPayments.values()].filter((payment) => payment.customAction && (!isSell || payment.sellEnabled));
  }

  getBuyUrl(...given: CheckoutArguments): Promise<BuyAction> {
    return this.#getCheckout('buy-widget', given);
  }

  getSellUrl(...given: CheckoutArguments): Promise<BuyAction> {
    return this.#getCheckout('sell-widget', given);
  }

  getBuyWidgetInformation(...given: WidgetArguments): Promise<WidgetInformation | null> {
    return this.#getWidgetInformation('buy-widget', given);
  }

  getSellWidgetInformation(...given: WidgetArguments): Promise<WidgetInformation | null> {
    return this.#getWidgetInformation('sell-widget', given);
  }

  async #getCheckout(
    path: WidgetPath,
    [provider, regionId, paymentMethodId, ...trade]: CheckoutArguments,
  ): Promise<BuyAction> {
    const selection = [provider, regionId, { id: paymentMethodId }, ...trade] as const;
    return BuyAction.build(
      (browser, redirectUrl) => this.#getWidgetInformation(path, [...selection, redirectUrl, browser]),
      provider,
    );
  }

  async #getWidgetInformation(
    path: WidgetPath,
    [provider, regionId, paymentMethod, cryptoId, fiatId, amount, walletAddress, redirectUrl, browser]: WidgetArguments,
  ): Promise<WidgetInformation | null> {
    const query = new URLSearchParams({
      regionId,
      paymentMethodId: paymentMethod.id,
      cryptoCurrencyId: cryptoId,
      fiatCurrencyId: fiatId,
      amount: String(amount),
      walletAddress,
      redirectUrl,
    });
    const widgetUrl = `${this.#ordersUrl}${provider.id}/${path}?${query}`;
    const { redirection, orderCustomId } = provider.features?.buy ?? {};
    const ask = async () => {
      const { status, data } = await this.client.request({ url: widgetUrl });
      const widget = v.safeParse(
        v.looseObject({ url: v.pipe(v.string(), v.url()), orderId: detail(v.string()) }),
        data,
      );
      return { status, widget: widget.success ? widget.output : undefined };
    };
    if (redirection === ProviderBuyFeatureRedirectionEnum.JsonRedirection) {
      const { widget } = await ask();
      if (!widget) this.logger.log('Buy URL could not be generated');
      return widget ?? null;
    }
    if (redirection !== ProviderBuyFeatureRedirectionEnum.HttpRedirection) {
      throw new Error(`Unsupported redirection type: ${redirection}`);
    }
    const orderId = this.generateRandomId(provider);
    const { status, widget } = await ask();
    // The service's own order id is preferred: it does not know the app's id.
    if (status === 200 && widget) return { url: widget.url, browser, orderId: widget.orderId ?? orderId };
    if (!orderCustomId) return { url: widgetUrl, browser, orderId };
    const customOrderId = await this.generateCustomOrderId(provider, regionId);
    return {
      url: `${widgetUrl}&${new URLSearchParams({ orderId: customOrderId })}`,
      browser,
      orderId: customOrderId,
    };
  }

  generateRandomId({ features }: Provider): string {
    switch (features?.buy?.orderCustomId) {
      case ProviderBuyFeatureOrderCustomIdEnum.Guid:
        // Removes only the first hyphen, as the provider expects.
        return crypto.randomUUID().replace('-', '');
      case ProviderBuyFeatureOrderCustomIdEnum.Alpha64:
        return generateRandomString(LETTERS_AND_DIGITS, 64);
      default:
        return generateRandomString(DIGITS, 10);
    }
  }

  async getCustomOrderIdSeparator({ features }: Provider, regionId: string): Promise<string> {
    return (
      features?.buy?.orderCustomIdSeparator || (await this.getParameters(regionId)).defaultOrderCustomIdSeparator || '-'
    );
  }

  async generateCustomOrderId(provider: Provider, regionId: string): Promise<string> {
    const id = `${provider.id}/orders/${this.generateRandomId(provider)}`;
    const lifetimeMinutes = provider.features?.buy?.orderCustomIdExpiration;
    if (!lifetimeMinutes) return id;
    const separator = await this.getCustomOrderIdSeparator(provider, regionId);
    return `${id}${separator}${correctedNow() + lifetimeMinutes * 60 * 1000}`;
  }
}

type ApiQuotes = { success: Quote[]; error: QuoteError[] } & Pick<Quotes, 'sorted' | 'customActions'>;
type CustomActionArguments = [
  regionId: string,
  paymentMethodIds: readonly string[],
  cryptoId: string,
  fiatId: string,
  amount: Amount,
  abortController?: AbortController,
];
