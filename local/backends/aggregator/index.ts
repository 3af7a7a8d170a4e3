/*
 * Answers the aggregator's requests for regions, quotes, checkout pages and orders. Prices and
 * orders live in the shared ramp book, so an order opened through a widget is found again by its
 * code when the wallet reads it or returns from a callback. Most handlers are made by a function
 * that takes the direction first, so that buying and selling share their code. Providers pass
 * through listProviders before they are quoted or opened, which applies region, direction and
 * activation keys. Refusals travel as thrown errors until a handler turns them into an answer.
 */
import { AddressSchema } from '@nembra/primitives';
import * as v from 'valibot';
import { RequestError } from '../../http';
import { type Answer, type Backend, type BackendRequest, notFound, type Surroundings } from '../backend';
import { createPrices } from '../prices';
import { dollarRates } from '../prices/markets';
import {
  createRampBook,
  findRampProvider,
  type RampProviderEntry,
  rampAssets,
  rampCommands,
  rampProviders,
} from '../ramps';
import { readInput } from '../readInput';
import { endpoints, type Route } from '../route';
import {
  type Direction,
  describeCrypto,
  describeProvider,
  findCrypto,
  lastStep,
  listCountries,
  listFiat,
  listNetworks,
  listPayments,
  listProviders,
} from './catalogue';
import { writeOrder } from './writeOrder';

/**
 * The pattern runs before the conversion, so '12.5' becomes 12.5 while '-1', '1e3' and '.5' are
 * refused. Zero passes.
 */
const SelectionSchema = v.object({
  regionId: v.string(),
  cryptoCurrencyId: v.string(),
  fiatCurrencyId: v.string(),
  amount: v.pipe(v.string(), v.regex(/^\d+(\.\d+)?$/), v.transform(Number)),
  walletAddress: v.optional(AddressSchema),
});
/**
 * The later walletAddress replaces the optional one from the spread: a quote works without a
 * wallet, but a widget needs one.
 */
const WidgetSchema = v.object({
  ...SelectionSchema.entries,
  paymentMethodId: v.string(),
  walletAddress: AddressSchema,
  redirectUrl: v.pipe(v.string(), v.url()),
  orderId: v.optional(v.string()),
});

/** Buys and sells through many providers: both of the aggregator's services, regions and orders. */
export function createAggregator(world: Surroundings) {
  const book = world.use(createRampBook);
  const prices = world.use(createPrices);

  // An unknown crypto currency becomes an empty asset id and raises no error here. The fiat id is
  // cut to its code, as in '/currencies/fiat/eur' to 'eur'.
  const readAsk = (direction: Direction, selection: v.InferOutput<typeof SelectionSchema>) => ({
    direction,
    assetId: findCrypto(selection.cryptoCurrencyId)?.assetId ?? '',
    fiat: lastStep(selection.fiatCurrencyId),
    amount: selection.amount,
  });

  /** A provider's quote, or its error. */
  const quote = (
    provider: RampProviderEntry,
    paymentMethod: string,
    direction: Direction,
    selection: v.InferOutput<typeof SelectionSchema>,
  ) => {
    // Throwing leaves the form of the error to the caller: quoteAll lists it beside the other
    // quotes, quoteOne makes it the whole answer.
    if (book.isProviderFailing(provider.code)) throw new RequestError(500, 'The provider does not answer');
    const ask = readAsk(direction, selection);
    const price = book.price({ ...ask, provider: provider.code, paymentMethod });
    const isBuy = direction === 'buy';
    const asset = findCrypto(selection.cryptoCurrencyId);
    // The buyer pays fiat and receives crypto, and the seller the reverse, so amountIn and
    // amountOut swap sides with the direction.
    return {
      provider: `/providers/${provider.code}`,
      providerInfo: describeProvider(provider),
      quote: {
        crypto: asset && describeCrypto(asset),
        cryptoTranslation: asset?.symbol,
        fiat: listFiat().find(({ id }) => id === selection.fiatCurrencyId),
        networkFee: price.networkFee,
        providerFee: price.providerFee,
        extraFee: 0,
        amountIn: isBuy ? price.fiatAmount : price.cryptoAmount,
        amountOut: isBuy ? price.cryptoAmount : price.fiatAmount,
        paymentMethod,
        receiver: selection.walletAddress,
        isCustomAction: Boolean(provider.isCustomAction),
      },
      metadata: { tags: {} },
    };
  };

  const quoteAll =
    (direction: Direction): Route =>
    (request) => {
      const selection = readInput(SelectionSchema, request.query);
      // The parameter names carry an index, as in 'paymentMethodId[0]', so they are matched by
      // prefix. If none is given, all methods of a provider are quoted.
      const wanted = [...request.search].filter(([name]) => name.startsWith('paymentMethodId[')).map(([, id]) => id);
      const providers = listProviders(lastStep(selection.regionId), direction, keysOf(request));
      const success: ReturnType<typeof quote>[] = [];
      const error: object[] = [];
      for (const provider of providers) {
        // Each pair of provider and method is tried on its own, so one failure costs only that
        // pair and the remaining quotes still arrive.
        for (const method of provider.payments.filter((id) => wanted.length === 0 || wanted.includes(id))) {
          try {
            success.push(quote(provider, method, direction, selection));
          } catch (refusal) {
            error.push({ providerInfo: describeProvider(provider), err: messageOf(refusal) });
          }
        }
      }
      // Sorts a copy, highest rank first, and leaves success in its order. The set keeps the first
      // place of a provider, so its best quote counts: with A at 90, B at 95 and A at 97 the
      // result is A, B.
      const idsBy = (rank: (one: (typeof success)[number]) => number) => [
        ...new Set([...success].sort((one, other) => rank(other) - rank(one)).map(({ provider }) => provider)),
      ];
      // Here findRampProvider gets a full id such as '/providers/x', but elsewhere a bare path
      // value, so it has to accept both. The assertion holds as long as it finds every listed
      // provider.
      const sorted = [
        { sortBy: '1', ids: idsBy(({ provider }) => findRampProvider(provider)!.reliability) },
        { sortBy: '2', ids: idsBy((one) => one.quote.amountOut) },
      ];
      const customActions = success
        .filter((one) => one.quote.isCustomAction)
        .map(({ provider: providerId }) => ({ buy: { providerId } }));
      return { body: { success, error, sorted, customActions } };
    };

  // Answers with a single quote and keeps the status of a RequestError; other errors become 500.
  // The query is read outside the try block, so malformed input is thrown on to the caller
  // instead.
  const quoteOne =
    (direction: Direction): Route =>
    (request) => {
      const selection = readInput(SelectionSchema, request.query);
      try {
        const provider = requireProvider(request, direction, selection.regionId);
        return { body: quote(provider, request.query.paymentMethodId ?? '', direction, selection) };
      } catch (refusal) {
        return {
          status: refusal instanceof RequestError ? refusal.status : 500,
          body: { message: messageOf(refusal) },
        };
      }
    };

  const openWidget =
    (direction: Direction): Route =>
    (request): Answer => {
      const input = readInput(WidgetSchema, request.query);
      // Nothing catches this here, so an unavailable provider leaves the handler as a thrown 404
      // error.
      const provider = requireProvider(request, direction, input.regionId);
      const { paymentMethodId: paymentMethod, walletAddress: wallet, redirectUrl, orderId } = input;
      const region = lastStep(input.regionId);
      const ask = { ...readAsk(direction, input), provider: provider.code, paymentMethod, wallet, region };
      // Only purchases take this way. Without an order id the answer is an empty 204; with one it
      // is a redirect to the provider's checkout. No order is booked in this branch, so all that
      // the checkout needs to know goes into the query.
      if (provider.takesCustomIds && direction === 'buy') {
        // This provider takes the order id that the wallet chose.
        if (!orderId) return { status: 204 };
        const { amount, assetId, fiat } = ask;
        // URLSearchParams takes text values, hence the conversion of the amount.
        const query = { assetId, fiat, paymentMethod, amount: String(amount), wallet, region, redirectUrl };
        const origin = world.originOf(`${provider.code}.checkout`);
        const location = `${origin}/new/${encodeURIComponent(lastStep(orderId))}?${new URLSearchParams(query)}`;
        return { status: 302, headers: { location } };
      }
      // The order is booked before the user has confirmed anything. Its first status makes
      // readOrder treat it as missing until the status changes.
      const order = book.open({ ...ask, status: 'PRECREATED' });
      const url = book.checkoutUrl(order, { redirectUrl });
      return { body: { url, orderId: `/providers/${provider.code}/orders/${order.code}` } };
    };

  const readOrder =
    (direction: Direction): Route =>
    async ({ values: [provider = '', code = ''], query }) => {
      const order = await book.find(code);
      // Wallets are compared without regard to case. A request without a wallet doesn't match an
      // existing order.
      const isOwn = order?.wallet.toLowerCase() === query.wallet?.toLowerCase();
      // The user has not placed this order yet.
      const isOpen = order?.status === 'PRECREATED';
      // All refusals give the same answer, so a client can't tell a foreign order from a missing
      // one. Providers are compared by identity, which requires the order to hold the very object
      // that findRampProvider returns.
      if (
        !order ||
        isOpen ||
        !isOwn ||
        order.direction !== direction ||
        order.provider !== findRampProvider(provider)
      ) {
        return notFound;
      }
      return { body: writeOrder(order, dollarRates[order.fiat] ?? 1) };
    };

  // Finds the order that a provider's return address speaks of. A missing or malformed url, an
  // unknown code, or an order of another provider or direction all give a null id with a normal
  // status.
  const readCallback =
    (direction: Direction): Route =>
    async ({ values: [provider = ''], query }) => {
      // The check must come first, since the URL constructor throws on text that it can't parse.
      const code = URL.canParse(query.url ?? '') && new URL(query.url!).searchParams.get('orderId');
      const order = code ? await book.find(code) : undefined;
      const isMeant = order?.direction === direction && order.provider === findRampProvider(provider);
      return { body: { id: isMeant ? `/providers/${order.provider.code}/orders/${order.code}` : null } };
    };

  // Describes what can be traded in a region. Any action other than 'sell' counts as buying.
  const describeRegion: Route = (request) => {
    const { action, payment = '', fiat = '', crypto } = request.query;
    const direction: Direction = action === 'sell' ? 'sell' : 'buy';
    // Splitting an empty text gives one empty item. Without the filter it would count as a wanted
    // method that no provider offers, and the list would be empty.
    const wanted = payment.split(',').filter(Boolean);
    const providers = listProviders(request.values[0]!, direction, keysOf(request)).filter(
      ({ payments }) => wanted.length === 0 || payments.some((id) => wanted.includes(id)),
    );
    const asset = findCrypto(crypto);
    // Sales name their amount in crypto.
    const rate = dollarRates[lastStep(fiat)] ?? 1;
    // Providers state their limits in fiat, so for a sale they are divided by the fiat price of
    // one coin. At 2000 dollars and a rate of 1, a minimum of 20 becomes 0.01. Purchases divide by
    // 1.
    const unit = direction === 'sell' && asset ? (prices.dollarsOf(asset.assetId) ?? 1) * rate : 1;
    // The limits span the widest range of the remaining providers, so a single provider may accept
    // less. With no provider they are left out, because Math.min of nothing is Infinity.
    return {
      body: {
        limits:
          providers.length > 0
            ? {
                minAmount: Math.min(...providers.map(({ minAmount }) => minAmount)) / unit,
                maxAmount: Math.max(...providers.map(({ maxAmount }) => maxAmount)) / unit,
                feeDynamicRate: 0.02,
                feeFixedRate: 0.5,
              }
            : undefined,
        fiatCurrencies: listFiat(),
        cryptoCurrencies: providers.length > 0 ? rampAssets.map(describeCrypto) : [],
        payments: listPayments(direction).filter(({ id }) => providers.some(({ payments }) => payments.includes(id))),
        providers: providers.map(describeProvider),
        parameters: { defaultOrderCustomIdSeparator: '~' },
      },
    };
  };

  const normal = endpoints({
    'GET /geolocation': () => ({ body: 'US-NY' }),
    'GET /regions/countries': () => ({ body: listCountries() }),
    'GET /regions/networks': () => ({ body: listNetworks() }),
    'GET /regions/fake-callback': () => ({ body: 'You may close this page.' }),
    'GET /regions/:region/light': describeRegion,
    'GET /currencies/crypto/:chain/:code/amount': ({ values, query: { fiat, value = '1' } }) => {
      // The two path values are joined again into the id form that findCrypto expects.
      const asset = findCrypto(`/currencies/crypto/${values.join('/')}`);
      const [dollars, rate] = [asset && prices.dollarsOf(asset.assetId), dollarRates[lastStep(fiat)]];
      // A missing asset, price or rate ends as not found. Otherwise 2 coins at 2000 dollars and a
      // rate of 0.9 give 3600.
      return dollars && rate ? { body: { value: Number(value) * dollars * rate } } : notFound;
    },
    'GET /providers/all/rankings': () => ({ body: [] }),
    'GET /providers/all/quote': quoteAll('buy'),
    'GET /providers/all/sell-quote': quoteAll('sell'),
    'GET /providers/:provider/quote': quoteOne('buy'),
    'GET /providers/:provider/sell-quote': quoteOne('sell'),
    'GET /providers/:provider/buy-widget': openWidget('buy'),
    'GET /providers/:provider/sell-widget': openWidget('sell'),
    'GET /providers/:provider/callback': readCallback('buy'),
    'GET /providers/:provider/sell-callback': readCallback('sell'),
    'GET /providers/:provider/orders/:order': readOrder('buy'),
    'GET /providers/:provider/sell-orders/:order': readOrder('sell'),
  });

  const nothing = { fiatCurrencies: [], cryptoCurrencies: [], payments: [], providers: [] };
  return {
    scenarios: {
      normal,
      empty: endpoints({
        'GET /geolocation': () => ({ body: '' }),
        'GET /regions/countries': () => ({ body: [] }),
        'GET /regions/networks': () => ({ body: [] }),
        'GET /regions/:region/light': () => ({ body: nothing }),
        'GET /providers/all/quote': () => ({ body: { success: [], error: [], sorted: [], customActions: [] } }),
        'GET /providers/all/sell-quote': () => ({ body: { success: [], error: [], sorted: [], customActions: [] } }),
      }),
      wrong: () => ({ body: { id: 7, success: 'all', status: 'done', cryptoAmount: -1 } }),
    },
    commands: rampCommands(book),
    // Needs at least one provider with an activation key in the ramp table; without one this call
    // throws.
    notes: () => ({
      'Activation key of one more provider': rampProviders.find((one) => one.activationKey)!.activationKey!,
    }),
  } satisfies Backend;
}

const messageOf = (error: unknown) => (error instanceof Error ? error.message : 'Unknown');

/**
 * The header is split before decoding, so a key may contain an encoded comma: 'a%2Cb,c' gives
 * 'a,b' and 'c'. A missing header gives one empty key, which unlocks nothing. A broken percent
 * sequence throws.
 */
const keysOf = ({ headers }: BackendRequest) =>
  String(headers['x-activation-keys'] ?? '')
    .split(',')
    .map(decodeURIComponent);

/**
 * Searches the filtered list and not the whole table, so a provider that exists but doesn't serve
 * this region, direction or key gets the same 404 as an unknown one.
 */
function requireProvider(request: BackendRequest & { values: string[] }, direction: Direction, regionId: string) {
  const wanted = findRampProvider(request.values[0] ?? '');
  const provider = listProviders(lastStep(regionId), direction, keysOf(request)).find((one) => one === wanted);
  if (!provider) throw new RequestError(404, 'There is no such provider');
  return provider;
}
