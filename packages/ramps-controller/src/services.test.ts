/*
 * Runs both services against an in-memory `fetch` and a controlled clock, and checks what they
 * send as well as what they return. Each test fills `answers` with responses by path ending, calls
 * a service, and then looks at the result or at the requests recorded in `sent`. Fresh services
 * and empty records before each test keep tokens and failure counts from leaking between cases.
 * Waiting and expiry are driven by moving the clock, except in the logout test, which uses real
 * time.
 */
import { setClockAhead, stopClock, TEST_TIME, TestRootMessenger } from '@nembra/test-kit';
import { beforeEach, expect, it, vi } from 'vitest';
import {
  isTransakPhoneRegisteredError,
  RampsEnvironment,
  RampsService,
  TransakEnvironment,
  TransakService,
} from './index';

const clock = stopClock();
const BEARER = 'session of the user';
const API = 'https://api.example';

/**
 * One recorded request, with its body already parsed from JSON.
 */
type Sent = { url: URL; method: string; headers: Record<string, string>; body?: unknown };
let sent: Sent[];
/** Answers by the end of the request's path. */
let answers: Record<string, () => Response>;
/**
 * A response body can be read only once, so `answers` holds functions that build a new response
 * for each request.
 */
const json = (body: unknown, status = 200) => new Response(JSON.stringify(body), { status });
/**
 * Looks up `answers` at the time of the request, so a test can replace the object after the
 * services were created.
 */
const fetch = async (address: string, { method = 'GET', headers = {}, body }: RequestInit = {}) => {
  const url = new URL(address);
  // Recorded before an answer is sought, so requests that fail are counted too, including retries.
  sent.push({ url, method, headers: headers as Record<string, string>, body: body && JSON.parse(String(body)) });
  // The first match in insertion order wins, and the query is not part of the path. An empty
  // ending matches any path and must therefore come last.
  const found = Object.entries(answers).find(([end]) => url.pathname.endsWith(end));
  return found?.[1]() ?? json({}, 404);
};

function createServices() {
  const root = new TestRootMessenger();
  root.answer({ 'AuthenticationController:getBearerToken': async () => BEARER });
  const actions = ['AuthenticationController:getBearerToken'] as const;
  // One retry without a pause: a request that may be repeated is sent at most twice, and a test
  // that expects one request proves that no retry took place.
  const policyOptions = { maxRetries: 1, backoffMs: () => 0 };
  const shared = { context: 'mobile-android', fetch, policyOptions };
  // The order API and the regions API have different hosts, so a test can tell which one was
  // addressed.
  const ramps = new RampsService({
    ...shared,
    messenger: root.createChild('RampsService', { actions }) as never,
    environment: RampsEnvironment.Production,
    urls: { production: { orders: API, regions: 'https://api-cache.example', callback: `${API}/done` } },
  });
  const transak = new TransakService({
    ...shared,
    messenger: root.createChild('TransakService', { actions }) as never,
    environment: TransakEnvironment.Production,
    apiKey: 'key',
    urls: {
      production: { gateway: 'https://gateway.example', onRamp: API, widget: 'https://widget.example' },
      redirect: `${API}/done`,
    },
  });
  return { ramps, transak };
}

let ramps: RampsService;
let transak: TransakService;
beforeEach(() => {
  sent = [];
  answers = {};
  ({ ramps, transak } = createServices());
});

// The second host merely begins with the API's host name, so comparing the start of the URL would
// wrongly send the token there. Both requests are made, but only the first carries the header.
it('sends the user’s token only to the on-ramp API, whatever URL a quote names', async () => {
  answers = { '/buy': () => json({ url: 'https://pay.example' }) };
  await ramps.getBuyWidgetUrl(`${API}/buy?amount=1`);
  await ramps.getBuyWidgetUrl('https://api.example.evil.example/buy');
  expect(sent.map(({ headers }) => headers.Authorization)).toEqual([`Bearer ${BEARER}`, undefined]);
});

// The region is trimmed and put in lower case, and the `/providers/` prefix is dropped. The `?` in
// the order code becomes `%3F`, so its `wallet=0` never turns into a parameter and "me" stays the
// only wallet.
it('repeats a parameter for each value, and encodes codes from links so that they stay in their path segment', async () => {
  answers = { '/topTokens': () => json({ topTokens: [], allTokens: [] }), '': () => json({ status: 'PENDING' }) };
  await ramps.getTokens(' US-ca ', 'buy', { provider: ['a', 'b'] });
  await ramps.getOrder('/providers/pay?lane', '../x?wallet=0', 'me');
  expect(sent[0]?.url.pathname).toBe('/v2/regions/us-ca/topTokens');
  expect(sent[0]?.url.searchParams.getAll('provider')).toEqual(['a', 'b']);
  expect(sent[1]?.url.pathname).toBe('/v2/providers/pay%3Flane/orders/..%2Fx%3Fwallet%3D0');
  expect(sent[1]?.url.searchParams.getAll('wallet')).toEqual(['me']);
  // Encoding leaves dots as they are, and a URL parser would resolve a segment of `..` to the
  // parent path, so this code has to be refused.
  await expect(async () => ramps.getOrder('..', 'abc')).rejects.toThrow('such a code');
});

// The US offers nothing itself but is kept because one of its states sells; AQ names no support
// and is dropped. An object in place of the list is an error, not an empty result.
it.each([
  {
    answer: [
      { isoCode: 'US', supported: { buy: false, sell: false }, states: [{ supported: { sell: true } }] },
      { isoCode: 'AQ' },
    ],
    kept: ['US'],
  },
  { answer: { countries: [] }, kept: undefined },
])('returns only the countries where something is offered', async ({ answer, kept }) => {
  answers = { '/countries': () => json(answer) };
  const read = ramps.getCountries().then((countries) => countries.map(({ isoCode }) => isoCode));
  if (kept) expect(await read).toEqual(kept);
  else await expect(read).rejects.toThrow('Malformed response received from countries API');
});

// A ttl of 3600 seconds is 3,600,000 ms. At exactly that age the token still works, and 1 ms later
// it is refused. The second refusal has another message because the expired token is gone by then,
// and neither refusal sends a request.
it("calculates a token's age from a time in text form", async () => {
  answers = { '/user': () => json({ data: { id: '1' } }) };
  transak.setAccessToken({ accessToken: 'token', ttl: 3600, created: new Date(TEST_TIME).toISOString() });
  await clock.advance(3_600_000);
  await transak.getUserDetails();
  await clock.advance(1);
  await expect(transak.getUserDetails()).rejects.toThrow('Authentication token has expired. Please log in again.');
  await expect(transak.getUserDetails()).rejects.toThrow('Authentication required. Please log in to continue.');
  expect(sent).toHaveLength(1);
});

// The token was issued 86,400,000 ms before TEST_TIME but lives for only 3,600,000 ms. It must
// still be accepted once the clock is known to be ahead.
it('keeps a user signed in whose phone is a day fast', async () => {
  answers = { '/user': () => json({ data: { id: '1' } }) };
  await setClockAhead(86_400_000);
  transak.setAccessToken({ accessToken: 'token', ttl: 3600, created: TEST_TIME - 86_400_000 });
  expect(await transak.getUserDetails()).toMatchObject({ id: '1' });
});

it('recognises a refusal by its code, even as a number, and sends a sign-in code only once', async () => {
  const refusal = { error: { errorCode: 2020, message: 'The number is taken' } };
  answers = { '/kyc/user': () => json(refusal, 400), '/verify': () => json({}, 503) };
  transak.setAccessToken({ accessToken: 'token', ttl: 3600, created: TEST_TIME });
  // The rejection is turned into a value so that several properties of the same error can be
  // checked.
  const failure = await transak.patchUser({}).catch((error: unknown) => error);
  expect(isTransakPhoneRegisteredError(failure)).toBe(true);
  expect(failure).toMatchObject({ httpStatus: 400, apiMessage: 'The number is taken' });
  sent = [];
  // The policy allows one retry, and a 503 would normally use it. A sign-in code must go out once,
  // hence exactly one request.
  await expect(transak.verifyUserOtp('a@example.com', '123456', 'state')).rejects.toThrow();
  expect(sent).toHaveLength(1);
});

// A 401 means that the session has already ended, so logout succeeds and the token is dropped.
// After a 500 the session may still exist, so the user stays signed in.
it.each([
  { status: 401, result: 'user was already logged out', isSignedOut: true },
  { status: 500, result: undefined, isSignedOut: false },
])('handles a logout that the provider answers with $status', async ({ status, result, isSignedOut }) => {
  answers = { '/logout': () => json({}, status), '/user': () => json({ data: { id: '1' } }) };
  // The retries need real time.
  vi.useRealTimers();
  // The real clock runs now, so the token's age has to start from the real time instead of
  // TEST_TIME.
  transak.setAccessToken({ accessToken: 'token', ttl: 3600, created: Date.now() });
  expect(await transak.logout().catch(() => undefined)).toBe(result);
  const isStillIn = await transak.getUserDetails().then(
    () => true,
    () => false,
  );
  expect(isStillIn).toBe(!isSignedOut);
});

// The first row returns the same address in other letter case (`Ab` against `aB`), which counts as
// equal. In the last row the new order names another address, so it is cancelled as well and the
// call fails. A paid order is kept, and the refusal 4005 reaches the caller as text.
it.each([
  {
    name: 'gives up the open order for a new one',
    paid: [],
    to: '0xAb',
    cancelled: ['old'],
    result: { status: 'CREATED' },
  },
  { name: 'cancels no order that is paid', paid: ['old'], to: '0xAb', cancelled: [], result: { errorCode: '4005' } },
  { name: 'takes no order for another address', paid: [], to: '0xcd', cancelled: ['old', 'new'], result: Error },
])('$name', async ({ paid, to, cancelled, result }) => {
  const wallet = `0x${'aB'.repeat(20)}`;
  // Until something is cancelled, the provider refuses a new order with 409; after the first
  // DELETE it creates one.
  const isOld = () => !sent.some(({ method }) => method === 'DELETE');
  answers = {
    '/translate': () => json({}),
    '/active-orders': () => json({ data: [{ orderId: 'old' }] }),
    '/api/v2/orders': () =>
      isOld()
        ? json({ error: { code: 4005 } }, 409)
        : json({ data: { orderId: 'new', walletAddress: to.slice(0, 2) + to.slice(2).repeat(20) } }),
    '/orders/new': () => json({ status: 'CREATED' }),
    '/orders/old': () => json({}),
  };
  transak.setAccessToken({ accessToken: 'token', ttl: 3600, created: TEST_TIME });
  // The promise is caught at once but awaited only after the clock has moved, since pauses inside
  // the call would otherwise never end.
  const placing = transak.createOrder('quote', wallet, 'bank', paid).catch((error: unknown) => error);
  await clock.advance(2000);
  if (result === Error) expect(await placing).toBeInstanceOf(Error);
  else expect(await placing).toMatchObject(result);
  const ended = sent.filter(({ method }) => method === 'DELETE').map(({ url }) => url.pathname.split('/').at(-1));
  expect(ended).toEqual(cancelled);
});

it('stops calling a failing provider for a while, then tries again', async () => {
  answers = { '/login': () => json({}, 503) };
  // Starts a sign-in request and moves the clock a little so that its retry can run. A failure
  // comes back as the error's name.
  const ask = async () => {
    const asked = transak.sendUserOtp('a@example.com').catch((error: Error) => error.name);
    await clock.advance(10);
    return asked;
  };
  // Three failed calls open the circuit, so the fourth is rejected without asking the provider.
  // After 30 seconds a request is let through again and finds the provider working.
  for (let attempt = 0; attempt < 3; attempt++) await ask();
  expect(await ask()).toBe('BrokenCircuitError');
  answers = { '/login': () => json({ data: { stateToken: 'state' } }) };
  await clock.advance(30_000);
  expect(await ask()).toEqual({ stateToken: 'state' });
});
