import type * as v from 'valibot';
import type { ProviderAction } from './enums';
import type { HttpClient } from './http';
import type { Logger } from './Logger';
import { parseAnswer, RegionLightSchema } from './schemas';
import type { CryptoCurrency, FiatCurrency, Limits, PaymentMethod, Provider } from './types';
import { setProviderAbsoluteUrls, toMap, trimUrl } from './utilities';

const LIFETIME_MS = 5 * 60_000;

/** The cached options for one selection, until they expire. */
export class CountryCache {
  readonly expirationDate = new Date(Date.now() + LIFETIME_MS);
  readonly limits?: Omit<Limits, 'quickAmounts'>;
  readonly cachedFiatCurrencies: ReadonlyMap<string, FiatCurrency>;
  readonly cachedCryptoCurrencies: ReadonlyMap<string, CryptoCurrency>;
  readonly cachedPayments: ReadonlyMap<string, PaymentMethod>;
  readonly providers: readonly Provider[];
  readonly parameters: { defaultOrderCustomIdSeparator?: string };

  constructor(light: v.InferOutput<typeof RegionLightSchema>, regionsUrl: string) {
    this.limits = light.limits;
    this.cachedFiatCurrencies = toMap(light.fiatCurrencies);
    this.cachedCryptoCurrencies = toMap(light.cryptoCurrencies);
    this.cachedPayments = toMap(light.payments);
    this.providers = light.providers.map((provider) => setProviderAbsoluteUrls(regionsUrl, provider));
    this.parameters = light.parameters;
  }

  static async Create(
    logger: Logger,
    client: HttpClient,
    regionsUrl: string,
    action: ProviderAction,
    regionId: string,
    paymentMethodIds: readonly string[],
    fiatId?: string,
    cryptoId?: string,
    abortController?: AbortController,
  ): Promise<CountryCache> {
    logger.log(`Reading the offer of ${regionId}`);
    const data = await getLight(
      client,
      action,
      `${trimUrl(regionsUrl)}${regionId}`,
      paymentMethodIds,
      fiatId,
      cryptoId,
      paymentMethodIds.length > 1,
      abortController,
    );
    return new CountryCache(parseAnswer(RegionLightSchema, data), regionsUrl);
  }
}

export async function getLight(
  client: HttpClient,
  action: ProviderAction,
  regionUrl: string,
  paymentMethodIds: readonly string[],
  fiatId: string | undefined,
  cryptoId: string | undefined,
  multiplePayments: boolean,
  abortController?: AbortController,
): Promise<unknown> {
  const query = new URLSearchParams({
    payment: paymentMethodIds.join(','),
    ...(fiatId && { fiat: fiatId }),
    ...(cryptoId && { crypto: cryptoId }),
    action,
    multiplePayments: String(multiplePayments),
  });
  const { data } = await client.request({ url: `${regionUrl}/light?${query}`, signal: abortController?.signal });
  return data;
}
