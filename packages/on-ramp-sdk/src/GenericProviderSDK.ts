import * as v from 'valibot';
import type { BuyAction } from './BuyAction';
import { ProviderAction } from './enums';
import type { Logger } from './Logger';
import type { OnRampSdk, QuoteResponse } from './OnRampSdk';
import { ProviderQuoteSchema } from './schemas';
import type { Amount, Limits, Provider, ProviderQuote, Quote, QuoteError } from './types';
import { lastSegment, trimUrl } from './utilities';

type Limit = { minAmount?: number; maxAmount?: number };
type QuoteArguments = [
  entry: { provider: Provider },
  regionId: string,
  paymentMethodId: string,
  cryptoId: string,
  fiatId: string,
  amount: Amount,
  walletAddress?: string,
  abortController?: AbortController,
];

export class GenericProviderSDK {
  constructor(
    readonly onRampSdk: OnRampSdk,
    readonly providerId: string,
    readonly logger: Logger,
  ) {}

  getId(): string {
    return this.providerId;
  }

  /** The widest range of all given payment methods, each within the provider's limits for both currencies. */
  getLimit(provider: Provider, fiatId: string, cryptoId: string, paymentMethodIds: readonly string[]): Limits {
    const fiat = provider.supportedFiatCurrencies?.find(({ id }) => id === fiatId);
    const crypto = provider.supportedCryptoCurrencies?.find(({ id }) => id === cryptoId);
    return widest(
      paymentMethodIds.map((paymentMethodId) => {
        const ofFiat = fiat?.limits?.[paymentMethodId];
        const ofCrypto = crypto?.limits?.payments?.find(({ payment }) => payment === paymentMethodId) ?? crypto?.limits;
        const [fiatMin, cryptoMin] = [ofFiat?.minAmount || undefined, ofCrypto?.minAmount || undefined];
        const [fiatMax, cryptoMax] = [ofFiat?.maxAmount || undefined, ofCrypto?.maxAmount || undefined];
        return {
          minAmount: fiatMin && cryptoMin ? Math.max(fiatMin, cryptoMin) : (fiatMin ?? cryptoMin),
          maxAmount: fiatMax && cryptoMax ? Math.min(fiatMax, cryptoMax) : (fiatMax ?? cryptoMax),
        };
      }),
    );
  }

  getSellLimit(provider: Provider, _fiatId: string, cryptoId: string, paymentMethodIds: readonly string[]): Limits {
    const limits = provider.supportedCryptoCurrencies?.find(({ id }) => id === cryptoId)?.sell?.limits as
      | (Limit & Record<string, Limit>)
      | undefined;
    const known = paymentMethodIds.map((paymentMethodId) => limits?.[paymentMethodId] ?? limits);
    return widest(known.filter((limit) => limit !== undefined));
  }

  async formatQuote(
    { quote, metadata, nativeApplePay }: ProviderQuote,
    provider: Provider,
    regionId: string,
    paymentMethodId: string,
    cryptoId: string,
    fiatId: string,
    amount: Amount | undefined,
    action: ProviderAction,
    walletAddress?: string,
  ): Promise<Quote> {
    const formatted: Quote = {
      provider,
      ...toQuote(quote, cryptoId, fiatId),
      cryptoTranslation: quote.cryptoTranslation,
      amountIn: Number(quote.amountIn),
      // The app does not support this payment method, so such a quote is bought in the provider's widget like any
      // other.
      isNativeApplePay: Boolean(nativeApplePay?.supported),
      tags: metadata?.tags,
    };
    const selection = [provider, regionId, paymentMethodId, cryptoId, fiatId, amount, walletAddress] as const;
    if (action === ProviderAction.buy) formatted.buy = () => this.#openWidget('getBuyUrl', ...selection);
    if (action === ProviderAction.sell) formatted.sell = () => this.#openWidget('getSellUrl', ...selection);
    return formatted;
  }

  async getQuote(...given: QuoteArguments): Promise<Quote | QuoteError> {
    const [{ provider }, regionId, paymentMethodId, cryptoId, fiatId, amount, walletAddress] = given;
    const answer = await this.getRemoteQuote(...given, 'BUY');
    if (!('quote' in answer)) return answer;
    const selection = [provider, regionId, paymentMethodId, cryptoId, fiatId, amount] as const;
    return this.formatQuote(answer, ...selection, ProviderAction.buy, walletAddress);
  }

  async getSellQuote(...given: QuoteArguments): Promise<Quote | QuoteError> {
    const [{ provider }, regionId, paymentMethodId, cryptoId, fiatId, amount, walletAddress] = given;
    const answer = await this.getRemoteQuote(...given, 'SELL');
    if (!('quote' in answer)) return answer;
    return {
      provider,
      ...toQuote(answer.quote, cryptoId, fiatId),
      tags: answer.metadata?.tags,
      sell: () =>
        this.#openWidget('getSellUrl', provider, regionId, paymentMethodId, cryptoId, fiatId, amount, walletAddress),
    };
  }

  async getRemoteQuote(
    ...[{ provider }, regionId, paymentMethodId, cryptoId, fiatId, amount, walletAddress, abortController, direction]: [
      ...QuoteArguments,
      direction: 'BUY' | 'SELL',
    ]
  ): Promise<ProviderQuote | QuoteError> {
    const query = new URLSearchParams({
      regionId,
      paymentMethodId,
      cryptoCurrencyId: cryptoId,
      fiatCurrencyId: fiatId,
      amount: String(amount),
      ...(walletAddress && { walletAddress }),
    });
    const base = trimUrl(this.onRampSdk.sdkParameters.environment.orders);
    const response = await this.onRampSdk.getQuote({
      method: 'GET',
      url: `${base}${this.providerId}/${direction === 'SELL' ? 'sell-quote' : 'quote'}?${query}`,
      headers: {},
      signal: abortController?.signal,
      validateStatus: () => true,
    });
    if (response.status !== 200) return this.parseError(response);
    const answer = v.safeParse(ProviderQuoteSchema, response.data);
    if (answer.success) return answer.output;
    return {
      error: true,
      status: null,
      message: `Unable to get quote from ${this.providerId}`,
      technicalDetails: 'Quote object is empty',
      provider,
      canRetry: false,
    };
  }

  getCountryCode(regionId: string): string {
    return lastSegment(regionId).split('-')[0]!.toUpperCase();
  }

  translateFiat(_provider: Provider, fiatId: string): string {
    return lastSegment(fiatId).toUpperCase();
  }

  translateCrypto(provider: Provider, cryptoId: string): string | undefined {
    return provider.supportedCryptoCurrencies?.find(({ id }) => id === cryptoId)?.translation;
  }

  parseError({ error }: QuoteResponse): QuoteError {
    return {
      provider: undefined,
      error: true,
      status: error?.statusCode,
      message: error?.message ?? '',
      canRetry: false,
    };
  }

  async #openWidget(
    method: 'getBuyUrl' | 'getSellUrl',
    ...[provider, regionId, paymentMethodId, cryptoId, fiatId, amount, walletAddress]: readonly [
      provider: Provider,
      regionId: string,
      paymentMethodId: string,
      cryptoId: string,
      fiatId: string,
      amount: Amount | undefined,
      walletAddress: string | undefined,
    ]
  ): Promise<BuyAction> {
    if (!walletAddress) throw new Error('Quote is readonly');
    const regions = await this.onRampSdk.regions();
    return regions[method](provider, regionId, paymentMethodId, cryptoId, fiatId, amount, walletAddress);
  }
}

const toQuote = (quote: ProviderQuote['quote'], cryptoId: string, fiatId: string) => ({
  crypto: quote.crypto,
  cryptoId,
  fiat: quote.fiat,
  fiatId,
  networkFee: quote.networkFee,
  providerFee: quote.providerFee,
  extraFee: quote.extraFee,
  amountIn: quote.amountIn,
  amountOut: quote.amountOut,
  paymentMethod: quote.paymentMethod,
  receiver: quote.receiver,
  isCustomAction: quote.isCustomAction,
});

const widest = (limits: Limit[]): Limits => ({
  minAmount: limits.length > 0 ? Math.min(...limits.map(({ minAmount }) => minAmount ?? -Infinity)) : -Infinity,
  maxAmount: limits.length > 0 ? Math.max(...limits.map(({ maxAmount }) => maxAmount ?? Infinity)) : Infinity,
  feeDynamicRate: 0,
  feeFixedRate: 0,
  quickAmounts: [],
});
