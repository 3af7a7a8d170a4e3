/*
 * Exposes the desk over HTTP as a backend with API routes, HTML pages and commands for whoever
 * runs the simulation. An API request has its key checked first, then its access token where the
 * route needs a customer, and then reaches the desk or the ramp book. Refusals by the desk become
 * the provider's error body on the API, but ordinary request errors on the pages. The pages do not
 * pass through the key check of the API: the widget is checked by the desk when it pays, and the
 * papers page finds its customer by id.
 */
import { AddressSchema } from '@nembra/primitives';
import * as v from 'valibot';
import { html, page } from '../../html';
import { RequestError } from '../../http';
import { type Backend, type BackendRequest, command, notFound, type Respond, type Surroundings } from '../backend';
import { createRampBook } from '../ramps';
import { readInput } from '../readInput';
import { endpoints, type Route } from '../route';
import { createTransakDesk, TransakRefusal, type TransakUser, UserPatchSchema } from './createTransakDesk';
import { translate } from './translate';

const Text = v.pipe(v.string(), v.nonEmpty());

/** The native provider, whose checkout the wallet shows itself: its API, payment widget and identity check. */
export function createTransak(world: Surroundings) {
  const desk = world.use(createTransakDesk);
  const book = world.use(createRampBook);

  // Wraps a route that needs a signed-in customer. The Authorization header must hold the bare
  // token, without a "Bearer" prefix, since it is looked up as it comes. The answer is awaited and
  // put under "data", so a handler may return a plain value or a promise.
  const forUser =
    (answer: (user: TransakUser, request: Parameters<Route>[0]) => unknown): Route =>
    async (request) => ({ body: { data: await answer(desk.requireUser(request.headers.authorization), request) } });

  // Routes without forUser, namely login, verify and quotes, can be called before signing in, but
  // still need the API key.
  const api = endpoints({
    'POST /api/v2/auth/login': ({ body }) => ({
      body: { data: desk.sendCode(readInput(v.object({ email: v.pipe(v.string(), v.email()) }), body).email) },
    }),
    'POST /api/v2/auth/verify': ({ body }) => ({
      body: { data: desk.signIn(readInput(v.object({ email: Text, otp: Text, stateToken: Text }), body)) },
    }),
    'POST /api/v1/auth/logout': forUser((_user, { headers }) => {
      // The wrapper has already found this token, so it exists. From here on it no longer leads to
      // a customer.
      desk.signOut(headers.authorization ?? '');
      return 'logged out';
    }),
    'POST /api/v2/auth/request-ott': forUser((user) => ({ ott: desk.createOtt(user) })),
    'GET /api/v2/user': forUser((user) => ({
      id: user.id,
      email: user.email,
      firstName: user.personal?.firstName ?? null,
      lastName: user.personal?.lastName ?? null,
      mobileNumber: user.personal?.mobileNumber ?? null,
      dob: user.personal?.dob ?? null,
      address: user.address ?? null,
      kyc: { status: desk.describeIdentity(user).status, type: 'STANDARD' },
      isKycApproved: user.isApproved === true,
    })),
    'GET /api/v2/kyc/requirement': forUser(desk.describeIdentity),
    'PATCH /api/v2/kyc/user': forUser((user, { body }) => {
      desk.changeUser(user, readInput(UserPatchSchema, body));
      return {};
    }),
    'POST /api/v2/kyc/ssn': forUser((user, { body }) => {
      // Read only to check its form, with or without dashes: 123-45-6789 and 123456789 both pass.
      // The number is not stored, just the fact that it was given.
      readInput(v.object({ ssn: v.pipe(v.string(), v.regex(/^\d{3}-?\d{2}-?\d{4}$/)) }), body);
      user.hasSsn = true;
      return {};
    }),
    'GET /api/v2/kyc/additional-requirements': forUser((user) => ({
      kycUrl: `${world.originOf('papers.transak')}/?user=${user.id}`,
    })),
    'GET /api/v2/lookup/quotes': ({ query }) => {
      // The desk validates the query and stores the quote. Coin and network can be echoed from the
      // query below because the desk has refused unsupported pairs by then.
      const quote = desk.quote(query);
      const { cryptoCurrency, network } = query;
      // The conversion price is the inverse of the book's rate: a rate of 0.5 is reported as 2.
      // The payment method is translated back to the provider's name, so a query without one is
      // answered with the card.
      return {
        body: {
          data: {
            quoteId: quote.quoteId,
            fiatAmount: quote.fiatAmount,
            fiatCurrency: quote.fiat,
            cryptoAmount: quote.cryptoAmount,
            cryptoCurrency,
            network,
            paymentMethod: translate({ paymentMethod: quote.paymentMethod }).paymentMethod,
            conversionPrice: 1 / quote.exchangeRate,
            totalFee: quote.totalFees,
            feeBreakdown: [
              { id: 'transak_fee', name: 'Provider fee', value: quote.providerFee },
              { id: 'network_fee', name: 'Network fee', value: quote.networkFee },
            ],
          },
        },
      };
    },
    'POST /api/v2/orders': forUser((user, { body }) => {
      const order = desk.order(user, readInput(v.object({ quoteId: Text, walletAddress: AddressSchema }), body));
      // The bank details come with the new order, and the order route below gives them again. They
      // are an empty list for other payment methods.
      return { orderId: order.code, walletAddress: order.wallet, paymentDetails: desk.bankDetailsOf(order) };
    }),
    'GET /api/v2/orders/user-limit': forUser((user) => ({ remaining: desk.remainingOf(user) })),
    'POST /api/v2/orders/payment-confirmation': forUser(async (user, { body }) => {
      const { orderId } = readInput(v.object({ orderId: Text, paymentMethod: Text }), body);
      // Looking the order up through the customer comes first, so that nobody can pay an order
      // that is not their own.
      await book.pay(desk.requireOrder(user, orderId).code);
      return { orderId };
    }),
    'GET /api/v2/active-orders': forUser((user) => desk.listActive(user).map(({ code }) => ({ orderId: code }))),
    'GET /api/v2/orders/:order': forUser((user, { values: [code = ''] }) => {
      const order = desk.requireOrder(user, code);
      return { orderId: code, walletAddress: order.wallet, paymentDetails: desk.bankDetailsOf(order) };
    }),
    'DELETE /api/v2/orders/:order': forUser((user, { values: [code = ''] }) => desk.cancel(user, code)),
  });

  const normal: Respond = async (request) => {
    try {
      // Inside the try block, so that a wrong key is also answered in the provider's error format.
      desk.requireKey(keyOf(request));
      return await api(request);
    } catch (error) {
      // Errors of other types, such as invalid input from readInput, are left to the caller of
      // this backend.
      if (!(error instanceof TransakRefusal)) throw error;
      const { status, message, code } = error;
      // Many refusals have no code. errorCode is then undefined and disappears when the body is
      // written as JSON.
      return { status, body: { error: { statusCode: status, errorCode: code, message } } };
    }
  };

  return {
    scenarios: {
      normal,
      // This scenario and the next skip the key check and the desk, so they change no state. They
      // show how a client copes with missing fields.
      empty: () => ({ body: { data: {} } }),
      // Gives numbers where the normal answers hold strings, to exercise a client's validation.
      wrong: () => ({ body: { data: { stateToken: 7, accessToken: 7, quoteId: 7, id: 7, orderId: 7, ott: 7 } } }),
    },
    pages: async (request) => {
      const { site, method, query } = request;
      if (site === 'papers') return showPapers(request);
      if (site === 'site') return page({ title: 'Transak', content: html`<p>Terms and the like.</p>` });
      if (site !== 'widget') return notFound;
      if (method === 'POST') {
        try {
          // Status 303 makes the browser follow with a GET, so reloading the page it returns to
          // does not repeat the payment.
          return { status: 303, headers: { location: (await desk.payInWidget(query)).returnTo } };
        } catch (error) {
          // Pages are not covered by the error handling of the API above, so the refusal is turned
          // into the request error here.
          if (error instanceof TransakRefusal) throw new RequestError(error.status, error.message);
          throw error;
        }
      }
      // The form posts to an address with the same query. The key, the one-time token and the
      // purchase reach payInWidget that way, and no state is kept between showing the page and
      // paying.
      return page({
        title: 'Pay with Transak',
        content: html`<p>${query.fiatAmount} ${query.fiatCurrency} for ${query.cryptoCurrencyCode} on ${query.network}, to ${query.walletAddress}</p>
<form method="post" action="/?${new URLSearchParams(query)}"><button>Pay</button></form>
<p><a href="${query.redirectURL}">Leave without paying</a></p>`,
      });
    },
    commands: {
      readCode: command({
        input: v.object({ email: v.string() }),
        run: ({ email }) => desk.readCode(email),
        button: { label: 'Read the code that was mailed', example: { email: 'you@example.com' } },
      }),
      decideIdentity: command({
        input: v.object({ email: v.string(), isApproved: v.boolean() }),
        // An address that never signed in is registered by this, so a customer can be approved or
        // rejected in advance.
        run: ({ email, isApproved }) => desk.decideIdentity(email, isApproved),
        button: { label: 'Decide an identity check', example: { email: 'you@example.com', isApproved: true } },
      }),
    },
  } satisfies Backend;

  function showPapers({ method, query }: BackendRequest) {
    const user = desk.findUser(query.user ?? '');
    if (!user) return notFound;
    if (method === 'POST') {
      // Moves the identity check to SUBMITTED if the personal details and the address are
      // complete. Otherwise the missing details still come first.
      user.hasShownPapers = true;
      // While a person tries the wallet, the identity check approves by itself.
      if (world.isLively) world.after(3000, () => desk.decideIdentity(user.email, true));
      return page({ title: 'Thank you', content: html`<p>We look at your papers. You can go back to the wallet.</p>` });
    }
    // The customer's id travels in the form's address, because this page knows no access token.
    return page({
      title: 'Show your papers',
      content: html`<form method="post" action="/?user=${user.id}"><button>Show them</button></form>`,
    });
  }
}

/** The API key: in the body of a POST, otherwise in the query. */
function keyOf({ method, body, query }: BackendRequest): unknown {
  // Object() turns a missing body into an empty object, so the key is undefined and is refused
  // with a 401 instead of causing a TypeError.
  return method === 'POST' ? Object(body).apiKey : query.apiKey;
}
