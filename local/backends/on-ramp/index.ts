/*
 * Answers the requests of a purchase of crypto, from the choice of region and provider to the
 * finished order. A quote prices each provider and payment method with the shared ramp book and,
 * unless the provider is native, carries a widget URL that leads back to this API. Requesting that
 * URL opens an order in the book and returns the checkout address with the order's code. The
 * callback route finds the code in the URL to which the checkout returned, and the order route
 * reads the order by code, provider and wallet.
 */
import { AddressSchema } from '@nembra/primitives';
import * as v from 'valibot';
import { html, page } from '../../html';
import { RequestError } from '../../http';
import { requireProfile } from '../authentication';
import { type Backend, type BackendRequest, notFound, type Surroundings } from '../backend';
import { createRampBook, findRampProvider, findRampRegion, rampCommands } from '../ramps';
import { readInput } from '../readInput';
import { endpoints, type Route } from '../route';
import { createTransakDesk } from '../transak/createTransakDesk';
import { translate } from '../transak/translate';
import { listCountries, listPayments, listProviders, listTokens } from './catalogue';
import { writeOrder } from './writeOrder';

/**
 * The query of both quotes and widget URLs. Amounts must be plain decimals: `12.50` becomes the
 * number 12.5, while `-1`, `.5` and `1e3` are refused. Payments and providers are read separately,
 * because a quote request may repeat them.
 */
const AskSchema = v.object({
  region: v.string(),
  fiat: v.string(),
  crypto: v.string(),
  amount: v.pipe(v.string(), v.regex(/^\d+(\.\d+)?$/), v.transform(Number)),
  walletAddress: AddressSchema,
});

/**
 * The product's on-ramp API. Its paths begin with a version, since the aggregator's API has the same ones with other
 * formats.
 */
export function createOnRamp(world: Surroundings) {
  // The commands at the end receive this same book, so what they change applies to the quotes and
  // orders here.
  const book = world.use(createRampBook);
  const transak = world.use(createTransakDesk);

  /** Refuses an invalid token. Requests without a token are answered too. */
  const checkToken = async (request: BackendRequest) => {
    if (request.headers.authorization) await requireProfile(request);
  };

  // Prices every pair of provider and payment method that the request allows, then ranks the
  // providers.
  const quote: Route = async (request) => {
    await checkToken(request);
    const { region, fiat, crypto, amount, walletAddress } = readInput(AskSchema, request.query);
    // Both filters are optional and repeatable: an empty list means no restriction.
    const payments = request.search.getAll('payments');
    const asked = request.search.getAll('providers');
    const isServed = findRampRegion(region)?.supported.buy;
    // Both sides are resolved to a provider before they are compared, so the request need not
    // spell the id as the list does. An unknown name resolves to nothing and matches no provider.
    const providers = listProviders(isServed ? region : 'none').filter(
      ({ id }) => asked.length === 0 || asked.some((one) => findRampProvider(one) === findRampProvider(id)),
    );
    const success: object[] = [];
    const error: object[] = [];
    for (const { id, name, type } of providers) {
      // Cannot be missing, since `listProviders` makes its ids from the same providers.
      const provider = findRampProvider(id)!;
      const methods = provider.payments.filter((method) => payments.length === 0 || payments.includes(method));
      for (const paymentMethod of methods) {
        // The try covers a single payment method, so one refusal does not cost the other quotes. A
        // failing provider with two matching methods adds two entries to `error` and none to
        // `success`.
        try {
          if (book.isProviderFailing(id)) throw new RequestError(500, 'The provider does not answer');
          const ask = { direction: 'buy', provider: id, assetId: crypto, fiat, paymentMethod, amount } as const;
          const price = book.price(ask);
          // The id already begins with `/providers/`, so no slash follows `v2`. The result matches
          // the buy-widget route below, and the query has all that `openWidget` reads except the
          // optional `redirectUrl`.
          const widget = new URL(`${world.worldUrl}/on-ramp/v2${id}/buy-widget`);
          const query = { region, fiat, crypto, amount: String(amount), walletAddress, payments: paymentMethod };
          for (const [key, value] of Object.entries(query)) widget.searchParams.set(key, value);
          success.push({
            provider: id,
            quote: {
              paymentMethod,
              amountIn: amount,
              amountOut: price.cryptoAmount,
              totalFees: price.totalFees,
              providerFee: price.providerFee,
              networkFee: price.networkFee,
              buyURL: provider.isNative ? undefined : widget.toString(),
              buyWidget: { browser: provider.opensInBrowser ? 'IN_APP_OS_BROWSER' : 'APP_BROWSER' },
              isCustomAction: false,
            },
            providerInfo: { id, name, type, features: { buy: {} } },
            metadata: { reliability: provider.reliability, tags: {} },
          });
        } catch (refusal) {
          error.push({ provider: id, error: refusal instanceof Error ? refusal.message : 'Unknown' });
        }
      }
    }
    // Lists the providers from the highest rank to the lowest, each once, at the place of its best
    // quote: with A at 0.5, B at 0.7 and A at 0.9 the result is A, B. The sort changes `success`
    // itself, so the response has its quotes in the order of the last call: by reliability and,
    // where that is equal, by price.
    const by = (rank: (one: Priced) => number) => [
      ...new Set((success as Priced[]).sort((one, other) => rank(other) - rank(one)).map(({ provider }) => provider)),
    ];
    const sorted = [
      { sortBy: 'price', ids: by(({ quote: { amountOut } }) => amountOut) },
      { sortBy: 'reliability', ids: by(({ metadata }) => metadata.reliability) },
    ];
    // Tags can be set only now, since they need the complete ranking. They read `sorted` by
    // position, price first and reliability second, so its entries must keep that order. A tag
    // belongs to the provider: each of its quotes gets it, not only the best one.
    for (const one of success as Priced[]) {
      one.metadata.tags = {
        isBestRate: one.provider === sorted[0]?.ids[0],
        isMostReliable: one.provider === sorted[1]?.ids[0],
      };
    }
    return { body: { success, sorted, error, customActions: [] } };
  };

  // Each request opens a new order, even if it repeats an earlier one. The code returned as
  // `orderId` is what `readOrder` later expects in its path.
  const openWidget: Route = async (request) => {
    await checkToken(request);
    const { region, fiat, crypto, amount, walletAddress } = readInput(AskSchema, request.query);
    const order = book.open({
      direction: 'buy',
      provider: request.values[0]!,
      assetId: crypto,
      fiat,
      amount,
      paymentMethod: request.query.payments ?? '',
      wallet: walletAddress,
      region,
      status: 'PRECREATED',
    });
    const browser = order.provider.opensInBrowser ? 'IN_APP_OS_BROWSER' : 'APP_BROWSER';
    const { redirectUrl } = request.query;
    // An empty `redirectUrl` is treated like a missing one and is not passed on.
    const url = book.checkoutUrl(order, redirectUrl ? { redirectUrl } : {});
    return { body: { url, browser, orderId: order.code } };
  };

  const readOrder: Route = async ({ values: [provider = '', code = ''], query }) => {
    // With neither an order nor a wallet in the query, both sides below are undefined and count as
    // equal. The check for a missing order must therefore stay beside `isOwn`.
    const order = await book.find(code);
    // An order's code alone gives no access: the request must name the owner's wallet.
    const isOwn = order?.wallet.toLowerCase() === query.wallet?.toLowerCase();
    if (!order || !isOwn || order.provider !== findRampProvider(provider)) return notFound;
    return { body: writeOrder(order) };
  };

  const readCallback: Route = async ({ values: [provider = ''], query }) => {
    // Parsing is tested first, because `new URL` throws on a missing or malformed address. Such
    // input leads to an empty code instead.
    const returned = URL.canParse(query.url ?? '') ? new URL(query.url!) : undefined;
    const code = returned?.searchParams.get('orderId') ?? '';
    const order = await book.find(code);
    return { body: order?.provider === findRampProvider(provider) ? { id: writeOrder(order!).id } : {} };
  };

  const normal = endpoints({
    'GET /geolocation': () => ({ body: 'US-NY' }),
    'GET /v2/regions/countries': () => ({ body: listCountries() }),
    'GET /v2/regions/:region/topTokens': ({ values: [region = ''] }) => ({ body: listTokens(region) }),
    'GET /v2/regions/:region/providers': ({ values: [region = ''], search }) => ({
      body: {
        providers: listProviders(region).filter(({ id, supportedCryptoCurrencies }) => {
          const [providers, assets] = [search.getAll('provider'), search.getAll('crypto')];
          // `/providers/` has 11 characters, so the slice leaves the bare code.
          const isAsked =
            providers.length === 0 || providers.some((one) => findRampProvider(one)?.code === id.slice(11));
          // A provider must support all requested assets, but match only one of the requested
          // providers. Without a `crypto` parameter, `every` is true for the empty list.
          return isAsked && assets.every((asset) => supportedCryptoCurrencies[asset]);
        }),
      },
    }),
    'GET /v2/regions/:region/payments': ({ values: [region = ''], query }) => ({
      body: { payments: listPayments(region, query.provider) },
    }),
    'GET /v2/quotes': quote,
    'GET /v2/providers/:provider/buy-widget': openWidget,
    'GET /v2/providers/:provider/callback': readCallback,
    'GET /v2/providers/:provider/orders/:order': readOrder,
    'GET /v2/providers/:provider/native/translate': ({ query }) => ({ body: translate(query) }),
    'POST /v2/providers/:provider/widget-url': async (request) => {
      // Unlike `checkToken`, this also refuses requests that have no token.
      await requireProfile(request);
      return { body: { widgetUrl: transak.writeWidgetUrl(request) } };
    },
    // Providers redirect to this page at the end. The app only reads its URL and never opens it.
    'GET /content/regions/fake-callback': () =>
      page({ title: 'Thank you', content: html`<p>You may close this page.</p>` }),
  });

  return {
    scenarios: {
      normal,
      empty: endpoints({
        'GET /geolocation': () => ({ body: '' }),
        'GET /v2/regions/countries': () => ({ body: [] }),
        'GET /v2/regions/:region/topTokens': () => ({ body: { topTokens: [], allTokens: [] } }),
        'GET /v2/regions/:region/providers': () => ({ body: { providers: [] } }),
        'GET /v2/regions/:region/payments': () => ({ body: { payments: [] } }),
        'GET /v2/quotes': () => ({ body: { success: [], sorted: [], error: [], customActions: [] } }),
      }),
      // Answers every path with fields of the wrong type, to show how a client copes with them.
      wrong: () => ({ body: { id: 7, providers: 'all', status: 7, url: '' } }),
    },
    commands: rampCommands(book),
  } satisfies Backend;
}

/**
 * The part of a successful quote that the ranking reads and the tags are written to.
 */
type Priced = {
  provider: string;
  quote: { amountOut: number };
  metadata: { reliability: number; tags: { isBestRate?: boolean; isMostReliable?: boolean } };
};
