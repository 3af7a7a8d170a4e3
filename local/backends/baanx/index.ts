/*
 * Answers the card issuer's HTTP API for both regions, and adds the identity page, the notes and
 * the commands that steer it. A request passes the client key check, then its route; most routes
 * find the user from the bearer token and region first. Signing in takes four calls in order:
 * initiate, login, authorize, token. Routes, pages and commands change the same user objects from
 * the shared desk, so a command's effect shows in the next answer. Refusals are thrown anywhere
 * below and become responses in one place.
 */
import { randomUUID } from 'node:crypto';
import { AddressSchema } from '@nembra/primitives';
import * as v from 'valibot';
import { type Address, formatUnits } from 'viem';
import { html, page } from '../../html';
import { RequestError } from '../../http';
import { type Backend, type BackendRequest, command, notFound, type Respond, type Surroundings } from '../backend';
import { readInput } from '../readInput';
import { endpoints, type Route } from '../route';
import { createBaanxDesk, readyCardholder } from './createBaanxDesk';
import { BaanxRefusal } from './refusal';
import { createRegistration, describeUser } from './register';
import type { Region } from './Sessions';
import type { CardUser } from './Users';

/**
 * One value serves as the client key header, the secret key header, and the OAuth client's id and
 * secret.
 */
export const BAANX_CLIENT_KEY = 'local-card-client';

const PAGE_SIZE = 10;
const Text = v.pipe(v.string(), v.nonEmpty());
/**
 * Balances are whole millionths, so 12_340_000n becomes '12.34' and 5_000_000n becomes '5'.
 */
const toDollars = (millionths: bigint) => formatUnits(millionths, 6);

/** The card issuer Baanx, with its two regions. */
export function createBaanx(world: Surroundings) {
  const desk = world.use(createBaanxDesk);
  const { users, sessions, money } = desk;
  /** Images of card details, each served once. */
  const pictures = new Map<string, string>();
  // Keyed by order id. The user id limits who can read an order, and only settleOrder sets it to
  // paid.
  const orders = new Map<string, { userId: string; isPaid: boolean }>();
  let wrapsPages = false;

  // Turns a function of a signed-in user into a route. The answer may be a value or a promise;
  // when it is null or undefined the body becomes a plain success, so routes that only change
  // something need not return anything. An empty list is kept as it is.
  const forUser =
    (answer: (user: CardUser, request: Parameters<Route>[0]) => unknown): Route =>
    async (request) => {
      const user = users.require(sessions.userOf(readBearer(request), readRegion(request)), 'User not found');
      return { body: (await answer(user, request)) ?? { success: true } };
    };
  const requireCard = ({ card }: CardUser) => {
    if (!card) throw new BaanxRefusal(404, 'User has no card');
    return card;
  };
  // Answers with the address of a picture instead of the card detail itself. The detail is read
  // and drawn at once, so a user without a card is refused before a picture is stored, and a later
  // change to the card doesn't alter the picture.
  const picture = (read: (card: NonNullable<CardUser['card']>) => string): Route =>
    forUser((user, { body }) => {
      const { customCss } = readInput(
        v.object({ customCss: v.object({ backgroundColor: Text, textColor: Text }) }),
        body,
      );
      const id = randomUUID();
      const { text } =
        html`<svg xmlns="http://www.w3.org/2000/svg" width="320" height="80"><rect width="320" height="80" fill="${customCss.backgroundColor}"/><text x="20" y="48" font-size="24" font-family="monospace" fill="${customCss.textColor}">${read(requireCard(user))}</text></svg>`;
      pictures.set(id, text);
      return { imageUrl: `${world.worldUrl}/baanx/pictures/${id}` };
    });
  const setCardStatus = (status: 'ACTIVE' | 'FROZEN'): Route =>
    forUser((user) => {
      requireCard(user).status = status;
    });
  // The argument is both the name of the user's balance field and the start of the id. Withdrawing
  // needs a positive balance and at least one registered wallet to pay to.
  const describeReward = (user: CardUser, owed: 'cashback' | 'credit') => ({
    id: `${owed}-${user.id}`,
    balance: toDollars(user[owed]),
    currency: 'USDC',
    isWithdrawable: user[owed] > 0n && user.wallets.length > 0,
  });
  const withdraw = (owed: 'cashback' | 'credit'): Route =>
    forUser((user, { body }) => {
      // Six decimals at most, because balances count millionths: '1.234567' passes, while
      // '1.2345678', '.5' and '-1' are refused.
      const amount = v.pipe(v.string(), v.regex(/^\d+(\.\d{1,6})?$/));
      return money.payOut(user, readInput(v.object({ amount }), body).amount, owed);
    });
  const addWallet = (isSolana: boolean): Route =>
    forUser((user, { body }) => {
      const sent = readInput(v.record(v.string(), v.string()), body);
      // Each route accepts only its own kind of network. 'solana' on the EVM route compares true
      // with false and is refused, as is 'tivra' on the Solana route.
      if ((sent.network === 'solana') !== isSolana) throw new BaanxRefusal(400, 'Unknown network');
      return money.addWallet(user, sent);
    });
  // Both balances share this estimate. A user without wallets gets 'tivra' as the network.
  const estimate: Route = forUser((user) => ({
    fee: '0',
    minimumAmount: '1',
    network: user.wallets[0]?.network ?? 'tivra',
  }));

  const api = endpoints({
    ...createRegistration(world, { readRegion, requireSecretKey }),
    'GET /v1/auth/oauth/authorize/initiate': (request) => {
      const { query } = request;
      const isRight =
        query.client_id === BAANX_CLIENT_KEY &&
        query.client_secret === BAANX_CLIENT_KEY &&
        query.code_challenge_method === 'S256' &&
        query.mode === 'api' &&
        query.response_type === 'code';
      // These values stay with the token that initiate returns. The challenge is what the code
      // verifier has to match when the code is exchanged at the end.
      const { state, code_challenge: challenge, redirect_uri: redirectUri } = query;
      if (!isRight || !state || !challenge || !redirectUri) throw new BaanxRefusal(400, 'invalid_request');
      return { body: { token: sessions.initiate({ challenge, redirectUri, state, region: readRegion(request) }) } };
    },
    'POST /v1/auth/login': async (request) => {
      const { email, password, otpCode } = readInput(
        v.object({ email: Text, password: Text, otpCode: v.optional(v.string()) }),
        request.body,
      );
      const region = readRegion(request);
      const user = users.find(email, region);
      // An unknown email and a wrong password get the same answer, so the reply doesn't tell which
      // emails have an account.
      if (!user || user.password !== password) throw new BaanxRefusal(401, 'Invalid credentials');
      if (user.isDisabled) throw new BaanxRefusal(403, 'Your account has been disabled');
      const { id: userId, phase } = user;
      // Stays empty for a user without a phone, and the code then goes to the email. Country code
      // '49' and number '1701234' give '+491701234'.
      const phoneNumber = user.phoneNumber && `+${user.phoneCountryCode}${user.phoneNumber}`;
      const receiver = phoneNumber || email;
      // A user who needs a code logs in twice: the first call sends the code and ends here, the
      // second brings it along. An empty code counts as none and sends again.
      if (user.needsCode && !otpCode) {
        users.sendCode(receiver);
        return { body: { isOtpRequired: true, userId, phoneNumber } };
      }
      if (user.needsCode) users.checkCode(receiver, otpCode);
      // Someone still applying gets the step to continue with instead of an access token. This
      // comes after the code check, so the step isn't told without it.
      if (phase) return { body: { isOtpRequired: false, userId, phase } };
      // Waits until the wallet is funded, so the client finds the money there once it holds an
      // access token. For other users there is nothing to wait for.
      await desk.fundReadyCardholder(user);
      return { body: { isOtpRequired: false, userId, accessToken: sessions.logIn(userId, region) } };
    },
    'POST /v1/auth/oauth/authorize': (request) => {
      const { token } = readInput(v.object({ token: Text }), request.body);
      const region = readRegion(request);
      // Joins the two earlier tokens: the one from initiate says which client request this is, the
      // bearer token from login says who agrees to it.
      return { body: sessions.authorize({ initiateToken: token, loginToken: readBearer(request), region }) };
    },
    'POST /v1/auth/oauth/token': (request) => {
      requireSecretKey(request);
      const region = readRegion(request);
      // The grant type picks the schema, so a refresh needs no code or verifier, and an exchange
      // needs no refresh token.
      const grant = readInput(
        v.variant('grant_type', [
          v.object({
            grant_type: v.literal('authorization_code'),
            code: Text,
            code_verifier: Text,
            redirect_uri: Text,
          }),
          v.object({ grant_type: v.literal('refresh_token'), refresh_token: Text }),
        ]),
        request.body,
      );
      if (grant.grant_type === 'refresh_token') return { body: sessions.renew(grant.refresh_token, region) };
      const { code, code_verifier: verifier, redirect_uri: redirectUri } = grant;
      return { body: sessions.exchange({ code, verifier, redirectUri, region }) };
    },
    'POST /v1/auth/logout': forUser((_user, request) => sessions.end(readBearer(request))),

    'GET /v1/user': forUser(describeUser),
    'GET /v1/card/status': forUser((user) => {
      // Copies chosen fields, so the full number and the PIN stay out of this answer.
      const { id, status, type, panLast4 } = requireCard(user);
      return { id, status, type, panLast4, holderName: `${user.details.firstName} ${user.details.lastName}` };
    }),
    'POST /v1/card/freeze': setCardStatus('FROZEN'),
    'POST /v1/card/unfreeze': setCardStatus('ACTIVE'),
    'POST /v1/card/details/token': picture(({ pan }) => pan.replace(/\d{4}(?=\d)/g, '$& ')),
    'POST /v1/card/pin/token': picture(({ pin }) => pin),
    'GET /pictures/:id': ({ values: [id = ''] }) => {
      const body = pictures.get(id);
      pictures.delete(id);
      return body ? { headers: { 'content-type': 'image/svg+xml' }, body } : notFound;
    },
    'GET /v1/card/transactions': forUser(({ purchases }, { query }) => {
      // The first ten characters of the time are its day, and days written year first compare
      // correctly as text. Both ends are included, so a purchase late on the last day counts.
      // Without a start date nothing is filtered out.
      const within = purchases.filter(
        ({ dateTime }) =>
          !query.dateFrom || (dateTime.slice(0, 10) >= query.dateFrom && dateTime.slice(0, 10) <= query.dateTo!),
      );
      // At least one page, even with no purchases; otherwise the remainder below would divide by
      // zero and give NaN.
      const pageCount = Math.max(1, Math.ceil(within.length / PAGE_SIZE));
      // Pages count from 0. With 25 purchases there are 3 pages and page 2 holds the last five.
      // Page 3 is empty, or the same as page 0 when wrapping, since 3 % 3 is 0.
      const number = wrapsPages ? Number(query.page) % pageCount : Number(query.page);
      return within.slice(number * PAGE_SIZE, (number + 1) * PAGE_SIZE);
    }),
    'POST /v1/card/wallet/provision/google': forUser((user) => ({
      data: { opaquePaymentCard: Buffer.from(requireCard(user).id).toString('base64') },
    })),

    'GET /v1/wallet/external': forUser((user) => money.describeWallets(user)),
    'GET /v1/wallet/external/priority': forUser(({ wallets }) => wallets),
    'PUT /v1/wallet/external/priority': forUser((user, { body }) => {
      const entry = v.object({ id: v.number(), priority: v.number() });
      for (const { id, priority } of readInput(v.object({ wallets: v.array(entry) }), body).wallets) {
        // Searches this user's wallets only, so an id that belongs to someone else is refused like
        // an unknown one.
        const wallet = user.wallets.find((one) => one.id === id);
        if (!wallet) throw new BaanxRefusal(404, 'Wallet not found');
        // Changes the wallet object in place, so the list shows the new priority at the next read.
        // Its order stays the same.
        wallet.priority = priority;
      }
    }),
    'GET /v1/delegation/chain/config': forUser(({ region }) => money.describeSettings(region)),
    'GET /v1/delegation/token': forUser((_user, { query }) =>
      money.challenge(query.network ?? '', query.address ?? ''),
    ),
    'POST /v1/delegation/evm/post-approval': addWallet(false),
    'POST /v1/delegation/solana/post-approval': addWallet(true),

    'GET /v1/wallet/cashback': forUser((user) => describeReward(user, 'cashback')),
    'GET /v1/wallet/cashback/withdrawal-estimate': estimate,
    'POST /v1/wallet/cashback/withdrawals': withdraw('cashback'),
    'GET /v1/wallet/credit': forUser((user) => ({
      ...describeReward(user, 'credit'),
      moneyAccountAmount: '0',
      refundAmount: toDollars(user.credit),
    })),
    'GET /v1/wallet/credit/withdrawal-estimate': estimate,
    'POST /v1/wallet/credit/withdrawals': withdraw('credit'),

    'POST /v1/order': forUser((user, { body }) => {
      // Read only for the check: any other product or payment method is refused, and the values
      // aren't used further.
      readInput(
        v.object({
          productId: v.literal('PREMIUM_SUBSCRIPTION'),
          paymentMethod: v.literal('CRYPTO_EXTERNAL_DAIMO'),
        }),
        body,
      );
      // The same id serves as payment id, which lets the payment page hand it back to settleOrder.
      const orderId = randomUUID();
      orders.set(orderId, { userId: user.id, isPaid: false });
      return { orderId, status: 'PENDING', paymentConfig: { paymentId: orderId, amount: '199', currency: 'USDC' } };
    }),
    'GET /v1/order/:id': forUser((user, { values: [id = ''] }) => {
      const order = orders.get(id);
      // An unknown order has no user id and so never matches. It gets the same answer as an order
      // of another user.
      if (order?.userId !== user.id) throw new BaanxRefusal(404, 'Order not found');
      return { orderId: id, status: order.isPaid ? 'COMPLETED' : 'PENDING' };
    }),
  });

  // Turns what the routes throw into responses. A refusal keeps its status, message and error
  // code, a request error its status and message. Anything else is thrown on, so a programming
  // mistake doesn't pass for an issuer's answer.
  const normal: Respond = async (request) => {
    try {
      // A picture is fetched by its plain address, without the client key header. The random id in
      // the path takes its place.
      const isOpen = request.path.startsWith('/pictures/');
      if (!isOpen && request.headers['x-client-key'] !== BAANX_CLIENT_KEY) {
        throw new BaanxRefusal(401, 'Invalid client key');
      }
      // The await matters: without it a route's rejected promise would leave this block before the
      // catch could see it.
      return await api(request);
    } catch (error) {
      if (error instanceof BaanxRefusal) {
        const { status, message, errorCode } = error;
        return { status, body: { message, errorCode } };
      }
      if (error instanceof RequestError) return { status: error.status, body: { message: error.message } };
      throw error;
    }
  };

  // Besides the normal answers there are two broken ones: one finds nothing for any request, the
  // other sends a success whose fields have the wrong types, such as a number for the token.
  return {
    scenarios: { normal, empty: () => notFound, wrong: () => ({ body: { token: 7, id: 7, networks: 'all' } }) },
    /** Marks an order as paid. The payment page calls this once the payment is on the chain. */
    settleOrder(orderId: string): void {
      const order = orders.get(orderId);
      if (!order) throw new RequestError(404, 'No such order');
      order.isPaid = true;
      // Payment also turns the buyer's card to metal. Without a card only the order changes, and
      // settling twice has no further effect.
      const { card } = users.require(order.userId);
      if (card) card.type = 'METAL';
    },
    // Serves the identity check in two steps. The first request shows a form that posts back to
    // the same address, user id included, so the second finds the same applicant.
    pages: ({ site, method, query }) => {
      if (site !== 'papers') return notFound;
      const user = users.require(query.onboardingId ?? '');
      // Tells the app around the page how it ended. In an ordinary browser that object is missing,
      // and the optional call does nothing.
      const tell = (status: string) => `window.ReactNativeWebView?.postMessage('{"status":"${status}"}')`;
      if (method !== 'POST') {
        return page({
          title: 'Show your papers',
          content: html`<form method="post" action="/?onboardingId=${user.id}"><button>Show them</button>
<button type="button" onclick="${tell('cancelled')}">Not now</button></form>`,
        });
      }
      // Only the state changes here; the application's phase waits for the decision. Unless the
      // world is lively, that decision has to come from the decideIdentity command.
      user.verificationState = 'PENDING';
      // While a person tries the wallet, the identity check approves by itself.
      if (world.isLively) world.after(3000, () => decideIdentity(user, true));
      return page({
        title: 'Thank you',
        content: html`<p>We look at your papers.</p><button onclick="${tell('done')}">Back to the wallet</button>`,
      });
    },
    // A function, so each reading lists the codes that are there at that moment. This is where a
    // person finds a code that a sign-in or application asks for.
    notes: () => ({
      'A cardholder': `${readyCardholder.email}, with the password "${readyCardholder.password}", from Germany`,
      ...Object.fromEntries(users.readCodes().map(([receiver, code]) => [`Code for ${receiver}`, code])),
    }),
    commands: {
      purchase: command({
        input: v.object({ email: v.string(), amount: v.string(), merchant: v.string(), category: v.string() }),
        run: ({ email, ...bought }) => money.purchase(users.requireByEmail(email), bought),
        button: {
          label: 'Pay with a card',
          example: { email: readyCardholder.email, amount: '4.20', merchant: 'Corner Café  Berlin', category: 'FOOD' },
        },
      }),
      readCode: command({ input: v.object({ receiver: v.string() }), run: ({ receiver }) => users.readCode(receiver) }),
      decideIdentity: command({
        input: v.object({ email: v.string(), isApproved: v.boolean() }),
        run: ({ email, isApproved }) => decideIdentity(users.requireByEmail(email), isApproved),
        button: {
          label: 'Decide an applicant’s identity check',
          example: { email: 'you@example.com', isApproved: true },
        },
      }),
      /** Adds a user with a card, and with money to spend if an address is given. */
      addCardholder: command({
        input: v.object({
          email: v.string(),
          password: v.string(),
          region: v.picklist(['us', 'international']),
          needsCode: v.optional(v.boolean(), false),
          funded: v.optional(v.object({ address: AddressSchema, amount: v.string(), limit: v.string() })),
        }),
        async run({ funded, needsCode, ...given }) {
          const user = desk.addCardholder(given);
          // Set on the finished user because the desk's input has no such field. From then on a
          // login without a code ends with a request for one.
          user.needsCode = needsCode;
          if (funded) await desk.fundCardholder(user, { ...funded, address: funded.address as Address });
        },
      }),
      endChallenges: command({ input: v.object({}), run: () => money.endChallenges() }),
      /** Expires a user's tokens; revoked ones cannot be refreshed. */
      expireSession: command({
        input: v.object({ email: v.string(), isRevoked: v.boolean() }),
        run: ({ email, isRevoked }) => sessions.expire(users.requireByEmail(email).id, isRevoked),
      }),
      disable: command({
        input: v.object({ email: v.string() }),
        run({ email }) {
          users.requireByEmail(email).isDisabled = true;
        },
      }),
      /** Makes the list of transactions start again after its last page. */
      wrapPages: command({
        input: v.object({}),
        run() {
          // Stays on for as long as this backend lives; nothing here turns it off.
          wrapsPages = true;
        },
      }),
    },
  } satisfies Backend;

  // Approval moves the application on only when it waits at this step, so approving a finished
  // cardholder doesn't send them back into it. A rejection leaves the phase alone, and the
  // applicant can show papers again.
  function decideIdentity(user: CardUser, isApproved: boolean): void {
    user.verificationState = isApproved ? 'VERIFIED' : 'REJECTED';
    if (isApproved && user.phase === 'VERIFICATION') user.phase = 'PERSONAL_INFORMATION';
  }
}

/**
 * Without the header this is an empty string, and a value without the prefix passes unchanged.
 * Judging the token is left to the sessions.
 */
const readBearer = ({ headers }: BackendRequest) => headers.authorization?.replace(/^Bearer /, '') ?? '';
/**
 * Only the exact text 'true' selects the US region. A missing header or any other value means
 * international.
 */
const readRegion = ({ headers }: BackendRequest): Region => (headers['x-us-env'] === 'true' ? 'us' : 'international');

/**
 * Routes call this before they read the body, so a wrong key is answered with 401 even if the
 * input is wrong too.
 */
function requireSecretKey({ headers }: BackendRequest): void {
  if (headers['x-secret-key'] !== BAANX_CLIENT_KEY) throw new BaanxRefusal(401, 'Invalid secret key');
}
