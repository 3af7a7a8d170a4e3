import { AddressSchema } from '@nembra/primitives';
import * as v from 'valibot';
import { html, page } from '../../html';
import { RequestError } from '../../http';
import { type Backend, notFound, type Surroundings } from '../backend';
import { leadTo } from '../leadTo';
import { BANK_TRANSFER, type BookedOrder, createRampBook, findRampProvider, type RampAsk } from '../ramps';
import { readInput } from '../readInput';
import { endpoints, type Route } from '../route';

const AskSchema = v.object({
  assetId: v.string(),
  fiat: v.string(),
  paymentMethod: v.string(),
  amount: v.pipe(v.string(), v.transform(Number), v.number()),
  wallet: AddressSchema,
  region: v.string(),
});

/** The providers' checkout pages, each at `http://<its code>.checkout.localhost`. */
export function createCheckout(world: Surroundings) {
  const book = world.use(createRampBook);

  const find = async (site: string | undefined, code = ''): Promise<BookedOrder> => {
    const order = await book.find(code);
    if (!order || order.provider.code !== site) throw new RequestError(404, 'There is no such order');
    return order;
  };

  /** An order whose id the wallet has chosen. It is created when the user pays. */
  const openOrder: Route = async ({ site = '', values: [code = ''], query }) => {
    if (!(await book.find(code))) {
      const ask: RampAsk & v.InferOutput<typeof AskSchema> = {
        ...readInput(AskSchema, query),
        direction: 'buy',
        provider: site,
      };
      book.open({ ...ask, code });
    }
    await book.pay(code);
    return leadBack(query.redirectUrl, code);
  };

  const pages = endpoints({
    'GET /orders/:code': async ({ site, values: [code], query }) => {
      const order = await find(site, code);
      return drawCheckout({ order, redirectUrl: query.redirectUrl });
    },
    'POST /orders/:code/pay': async ({ site, values: [code], query }) => {
      const order = await find(site, code);
      if (order.direction === 'buy') await book.pay(order.code);
      else if (order.status === 'PRECREATED') order.status = 'CREATED';
      return leadBack(query.redirectUrl, order.code);
    },
    'POST /orders/:code/fail': async ({ site, values: [code], query }) => {
      const order = await find(site, code);
      await book.fail(order.code);
      return leadBack(query.redirectUrl, order.code);
    },
    'GET /new/:code': ({ site = '', values: [code = ''], query }) => {
      const { wallet, ...ask } = readInput(AskSchema, query);
      const price = book.price({ ...ask, direction: 'buy', provider: site });
      return drawPage({
        title: findRampProvider(site)?.name ?? site,
        sum: `${price.fiatAmount} ${ask.fiat.toUpperCase()}`,
        wallet,
        form: `/new/${encodeURIComponent(code)}`,
        query,
        pay: 'Pay',
      });
    },
    'POST /new/:code/pay': openOrder,
    'POST /new/:code/fail': ({ query }) => leadBack(query.redirectUrl),
  });

  return { scenarios: { normal: () => notFound }, pages } satisfies Backend;
}

function drawCheckout({ order, redirectUrl }: { order: BookedOrder; redirectUrl?: string }) {
  const { provider, direction, fiatAmount, fiat, cryptoAmount, asset, wallet, paymentMethod } = order;
  const [money, crypto] = [`${fiatAmount} ${fiat.toUpperCase()}`, `${cryptoAmount} ${asset.symbol}`];
  return drawPage({
    title: provider.name,
    sum: direction === 'buy' ? `${money} for ${crypto}` : `${crypto} for ${money}`,
    wallet,
    form: `/orders/${encodeURIComponent(order.code)}`,
    query: redirectUrl ? { redirectUrl } : {},
    pay: direction === 'sell' ? 'Sell' : paymentMethod === BANK_TRANSFER ? 'I have sent the money' : 'Pay',
  });
}

type Checkout = {
  title: string;
  sum: string;
  wallet: string;
  form: string;
  query: Record<string, string>;
  pay: string;
};

function drawPage({ title, sum, wallet, form, query, pay }: Checkout) {
  const search = new URLSearchParams(query).toString();
  return page({
    title,
    content: html`<dl><dt>Order</dt><dd>${sum}</dd><dt>Wallet</dt><dd>${wallet}</dd></dl>
<form method="post" action="${form}/pay?${search}"><button>${pay}</button></form>
<form method="post" action="${form}/fail?${search}"><button>Have the payment declined</button></form>
${query.redirectUrl ? html`<p><a href="${query.redirectUrl}">Leave</a></p>` : ''}`,
  });
}

/** Redirects to the wallet, with the order id if there is one. */
function leadBack(redirectUrl = '', code?: string) {
  if (!code || !URL.canParse(redirectUrl)) return leadTo(redirectUrl, 'Thank you');
  const url = new URL(redirectUrl);
  url.searchParams.set('orderId', code);
  return leadTo(url.href, 'Thank you');
}
