import { setClockAhead } from '@nembra/test-kit';
import { describe, expect, it } from 'vitest';
import {
  BuyAction,
  Environment,
  OnRampSdk,
  OrdersApi,
  OrdersApiFactory,
  type Provider,
  ProviderBuyFeatureBrowserEnum,
  ProviderBuyFeatureOrderCustomIdEnum,
  ProviderList,
} from '.';
import type { HttpRequest } from './http';
import { Logger } from './Logger';

const hosts = { [Environment.Production]: { orders: 'https://orders.test/', regions: 'https://regions.test' } };
const provider: Provider = { id: '/providers/harbourpay', name: 'Harbour Pay' };

/** An SDK with simulated services, which answer by the end of the path and record the requests. */
function startSdk(answers: Record<string, unknown>) {
  const asked: { url: string; headers: Headers }[] = [];
  const sdk = new OnRampSdk({
    hosts,
    getActivationKeys: () => ['first', 'käy,two'],
    fetch: async (url, init) => {
      asked.push({ url, headers: new Headers(init?.headers) });
      const end = Object.keys(answers).find((path) => new URL(url).pathname.endsWith(path));
      return end ? Response.json(answers[end]) : new Response('', { status: 404 });
    },
  });
  return { sdk, asked };
}

describe('the typed client', () => {
  const sent: HttpRequest[] = [];
  const client = {
    request: async (request: HttpRequest) => {
      sent.push(request);
      return { status: 200, data: undefined };
    },
  };

  it('puts every value where it belongs, and prefers the most specific headers', async () => {
    const configuration = { basePath: 'https://a.test/', baseOptions: { headers: { context: 'base', own: 'base' } } };
    const api = new OrdersApi(client, configuration);
    await api.ordersControllerGetRecurringOrders('a/../b', 'c?d', '0x1', new Date(0), '2026', 0, 10, 5, {
      headers: { own: 'call' },
    });
    expect(sent.pop()).toEqual({
      method: 'GET',
      url: 'https://a.test/providers/a%2F..%2Fb/orders/c%3Fd/recurring?wallet=0x1&start=1970-01-01T00%3A00%3A00.000Z&end=2026&skip=0&limit=10',
      headers: { context: 'base', own: 'call' },
    });
  });

  it('sends nothing when a required value is missing', async () => {
    const calls = OrdersApiFactory(client);
    await expect(calls.ordersControllerGetOrder('a', undefined as never, '0x1')).rejects.toThrow('orderCode');
    expect(sent).toEqual([]);
  });
});

it.each([
  { region: 'US-NY', countryHere: true, statesHere: [false, true] },
  { region: 'us', countryHere: false, statesHere: [false, false] },
  { region: '', countryHere: undefined, statesHere: [undefined, undefined] },
])('marks the user’s region for "$region"', async ({ region, countryHere, statesHere }) => {
  const states = [{ id: '/regions/us-ca' }, { id: '/regions/us-ny' }];
  const { sdk } = startSdk({ '/countries': [{ id: '/regions/us', states }], '/geolocation': region });
  const [country] = (await (await sdk.regions()).getCountries()).values();
  expect(country?.detected).toBe(countryHere);
  expect(country?.states?.map(({ detected }) => detected)).toEqual(statesHere);
});

it('allows every amount where the service names no limits', async () => {
  const light = { fiatCurrencies: [], cryptoCurrencies: [], payments: [], providers: [] };
  const regions = await startSdk({ '/light': light }).sdk.regions();
  const selection = ['/regions/de', ['/payments/card'], '/currencies/crypto/1/eth', '/currencies/fiat/eur'] as const;
  for (const limits of [await regions.getLimits(...selection), await regions.getSellLimits(...selection)]) {
    expect(limits).toMatchObject({ minAmount: 0, maxAmount: Infinity });
  }
});

it.each([
  { payments: ['/a', '/b'], min: 10, max: 500 },
  { payments: ['/c'], min: 20, max: 500 },
  { payments: ['/d'], min: -Infinity, max: Infinity },
  { payments: [], min: -Infinity, max: Infinity },
])('a provider accepts $min to $max with $payments', ({ payments, min, max }) => {
  const limits = {
    '/a': { minAmount: 10, maxAmount: 100 },
    '/b': { minAmount: 20, maxAmount: 500 },
    '/c': { minAmount: 10, maxAmount: 900 },
  };
  const record: Provider = {
    ...provider,
    supportedFiatCurrencies: [{ id: '/eur', limits }],
    supportedCryptoCurrencies: [
      { id: '/eth', limits: { payments: [{ payment: '/c', minAmount: 20, maxAmount: 500 }] } },
    ],
  };
  const { sdk } = startSdk({});
  const quoting = new ProviderList(sdk, new Logger()).get(provider.id);
  expect(quoting.getLimit(record, '/eur', '/eth', payments)).toMatchObject({ minAmount: min, maxAmount: max });
});

describe('the order ids that the app chooses', () => {
  const { Guid, Digits10, Alpha64 } = ProviderBuyFeatureOrderCustomIdEnum;
  it.each([
    { orderCustomId: Digits10, orderCustomIdExpiration: 30, form: /^\/providers\/harbourpay\/orders\/\d{10}~(\d+)$/ },
    { orderCustomId: Alpha64, form: /^\/providers\/harbourpay\/orders\/[a-zA-Z0-9]{64}$/ },
    { orderCustomId: Guid, form: /^\/providers\/harbourpay\/orders\/[\da-f]{12}(-[\da-f]{4}){2}-[\da-f]{12}$/ },
  ])('$orderCustomId', async ({ form, ...buy }) => {
    const light = { fiatCurrencies: [], cryptoCurrencies: [], payments: [], providers: [] };
    const { sdk, asked } = startSdk({ '/light': { ...light, parameters: { defaultOrderCustomIdSeparator: '~' } } });
    const id = await (await sdk.regions()).generateCustomOrderId({ ...provider, features: { buy } }, '/regions/de');
    const [, expiry] = form.exec(id) ?? expect.fail(id);
    if (buy.orderCustomIdExpiration) {
      expect(Number(expiry) - Date.now()).toBeGreaterThan(29 * 60_000);
      expect(asked[0]?.headers.get('X-Activation-Keys')).toBe('first,k%C3%A4y%2Ctwo');
    }
  });

  it('are still valid for the provider on a phone that is an hour slow', async () => {
    await setClockAhead(-3_600_000);
    const buy = { orderCustomId: Digits10, orderCustomIdExpiration: 30, orderCustomIdSeparator: '~' };
    const regions = await startSdk({}).sdk.regions();
    const id = await regions.generateCustomOrderId({ ...provider, features: { buy } }, '/regions/de');
    expect(Number(id.split('~')[1])).toBeGreaterThan(Date.now() + 3_600_000 + 29 * 60_000);
  });
});

it('fills in a redirect URL once, and opens the page where the provider requires it', async () => {
  const inBrowser: Provider = {
    ...provider,
    features: { buy: { browser: ProviderBuyFeatureBrowserEnum.InAppOsBrowser } },
  };
  const action = BuyAction.build(async (browser, url) => ({ browser, url }), inBrowser, { browser: null });
  expect(await action.createWidget('vornel://{providerCode}/{providerCode}?id={providerId}')).toEqual({
    browser: ProviderBuyFeatureBrowserEnum.InAppOsBrowser,
    url: 'vornel://harbourpay/{providerCode}?id=/providers/harbourpay',
  });
});

it('refuses a malformed order', async () => {
  const { sdk } = startSdk({ '/orders/7': { id: '/providers/harbourpay/orders/7', cryptoAmount: 'a lot' } });
  const orders = await sdk.orders();
  await expect(orders.getOrder('/providers/harbourpay/orders/7', '0x1')).rejects.toThrow(
    'An unexpected error occurred while retrieving order information.',
  );
});

it('lists all other countries and networks beside a malformed one', async () => {
  const { sdk } = startSdk({
    '/regions/countries': [{ id: 'no path' }, { id: '/regions/de', name: 'Germany' }],
    '/geolocation': { id: 'de' },
    '/regions/networks': [{ chainId: null }, { chainId: '1' }],
  });
  const countries = await (await sdk.regions()).getCountries();
  expect([...countries.keys()]).toEqual(['/regions/de']);
  expect(await sdk.getNetworks()).toMatchObject([{ chainId: '1' }]);
});
